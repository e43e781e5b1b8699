import { expect, test } from 'vitest'
import type { DeliveryTemplate } from '@/api/takeoutSeller'
import { deliveryTemplates } from '~platform/domains/takeout/records/deliveries'
import { takeoutShops } from '~platform/domains/takeout/records/shops'
import { createPlatform } from '~platform/index'
import { openPage, type Screen } from '~test/page'
import { findTemplateError } from './template'

const FOLDER = '/pagesA/takeoutSeller/'
const SAVE = '/wmstore/takeout/storeDelivery/addOrUpdate'
const listTemplates = ({ platform }: Pick<Screen, 'platform'>) => platform.db(deliveryTemplates).list({ shopId: 1 })

const GAP = '请补全配送距离设置'
const NO_NUMBER = '配送距离必须为非负整数'
test.each<[km: string, bands: [unknown, unknown][], fault?: string]>([
  [
    '1',
    [
      [0, 500],
      ['500', '1000'],
    ],
  ],
  [
    '1',
    [
      ['400', '1000'],
      ['0', '600'],
    ],
  ],
  ['2.3', [[0, 2300]]],
  ['2.5', [[0, 2000]], GAP],
  [
    '1',
    [
      [0, 500],
      [501, 1000],
    ],
    GAP,
  ],
  ['1', [[100, 1000]], GAP],
  ['1', [[0, 1200]], '距离设置不得超过最远配送距离'],
  ['1', [[500, 500]], '起始距离要小于结束距离'],
  ['1', [['05', 900]], NO_NUMBER],
  ['1', [[0, '1.5']], NO_NUMBER],
  ['1', [[0, null]], NO_NUMBER],
  ['1', [], '内容未填写完整'],
  ['1.2.3', [[0, 1000]], '内容未填写完整'],
  ['', [[0, 1000]], '内容未填写完整'],
])('checks a template for up to %s km with the bands %j: %s', (distanceMax, bands, message) => {
  const storeDeliveryRulesList = bands.map(([distanceMin, distanceMax]) => ({ distanceMin, distanceMax }))
  expect(findTemplateError({ name: '近', distanceMax, storeDeliveryRulesList } as DeliveryTemplate)).toBe(message)
})

test('a pharmacy creates a template and selects it for its goods', async () => {
  const platform = createPlatform()
  platform.db(takeoutShops).get(1)!.businessType = '2'
  const screen = await openPage(`${FOLDER}medicineEditProd`, { as: 'seller', platform })
  await screen.type('请输入商品名称', '维生素C片')
  await screen.tap('配送费')
  await screen.tap('保存')
  expect(screen.toasts()).toEqual(['请选择模版'])

  await screen.tap('添加模版')
  await screen.type('请输入模版名称', '夜间')
  await screen.type('请输入最远可配送的范围', '1')
  await screen.tap('新增设置')
  await screen.type('请输入最小距离', '0')
  await screen.type('请输入最大距离', '500')
  await screen.type('请输入配送费', '6')
  await screen.tap('保存')
  expect(screen.toasts().at(-1)).toBe(GAP)
  await screen.tap('复制')
  await screen.type('请输入最小距离', '500', { at: 1 })
  await screen.type('请输入最大距离', '1000', { at: 1 })
  screen.reply(SAVE, { code: 900, msg: '请稍后再试' }, { once: true })
  await screen.tap('保存')
  expect(screen.toasts().at(-1)).toBe('请稍后再试')
  await screen.tap('保存')
  expect(screen.toasts().at(-1)).toBe('新增运费模版成功')
  expect(screen.sent.last(SAVE)!.body).toMatchObject({
    name: '夜间',
    distanceMax: '1',
    storeDeliveryRulesList: [
      { storeDeliveryId: null, distanceMin: '0', distanceMax: '500', weightMin: null, deliveryFee: '6' },
      { distanceMin: '500', distanceMax: '1000', deliveryFee: '6' },
    ],
  })

  await screen.tap('夜间')
  await screen.tap('保存')
  expect(screen.route().path).toBe(`${FOLDER}medicineEditProd`)
  await screen.see('夜间')
  await screen.tap('配送费')
  expect(screen.query('[aria-checked=true]')!.textContent).toContain('夜间')
})

test('keeps showing a band or template that the server refuses to delete', async () => {
  const screen = await openPage(`${FOLDER}deliveryTemplate`, { as: 'seller' })
  const [defaultTemplate, other] = listTemplates(screen)
  await screen.tap(other!.name)
  await screen.tap('设为常用模版')
  expect(listTemplates(screen).map(({ isUse }) => isUse)).toEqual([0, 1])
  expect(screen.queryAll('[role=radio]').map(({ textContent }) => textContent!.includes('常用'))).toEqual([false, true])

  const removeFirst = async () => {
    await screen.tap(screen.queryAll('section button').find(({ textContent }) => textContent === '删除')!)
    await screen.tap('确定')
  }
  screen.reply(SAVE, { code: 500, msg: '服务器繁忙' }, { once: true })
  await removeFirst()
  await screen.see('设置3')
  await removeFirst()
  expect(screen.toasts().slice(-2)).toEqual(['服务器繁忙', '删除设置成功'])
  expect(other!.storeDeliveryRulesList).toHaveLength(2)
  expect(screen.text()).not.toContain('设置3')

  await screen.tap('管理')
  await screen.tap(`删除${defaultTemplate!.name}`) // The shop still uses it.
  await screen.see(defaultTemplate!.name)
  const remove = screen.query(`[aria-label=删除${other!.name}]`)!
  remove.click()
  remove.click()
  await screen.settle()
  expect(screen.toasts().at(-1)).toBe('模版删除成功')
  expect(listTemplates(screen)).toEqual([defaultTemplate])
  await screen.tap('退出管理')
  await screen.tap('保存')
  expect(screen.toasts().at(-1)).toBe('请选择模版')
})

test('deleting a band in the editor does not save unfinished entries', async () => {
  const screen = await openPage(`${FOLDER}addTemplate?code=1&id=10`, {
    as: 'seller',
    before: ({ reply }) => reply('/wmstore/takeout/storeDelivery/10', { code: 500, msg: '加载失败' }, { once: true }),
  })
  expect(screen.text()).not.toContain('保存')
  await screen.tap('点击重试')
  await screen.type('模版名称：', '半')
  screen.reply(SAVE, { code: 500, msg: '服务器繁忙' }, { once: true })
  for (const bands of [3, 2]) {
    await screen.tap('删除')
    await screen.tap('确定')
    expect(screen.queryAll('[aria-label=请输入配送费]')).toHaveLength(bands)
  }
  expect(listTemplates(screen)[0]).toMatchObject({
    name: '按距离收费',
    storeDeliveryRulesList: [{ distanceMin: 2000 }, { distanceMin: 4000 }],
  })
  expect(screen.query<HTMLInputElement>('[placeholder=请输入模版名称]')!.value).toBe('半')
  await screen.tap('保存')
  expect(screen.toasts().at(-1)).toBe(GAP)
})

test('a copied band of delivery fees is saved beside the first, not in its place', async () => {
  const screen = await openPage(`${FOLDER}addTemplate?code=1&id=10`, { as: 'seller' })
  const bands = listTemplates(screen)[0]!.storeDeliveryRulesList.length
  await screen.tap('复制')
  await screen.tap('保存')
  const sent = screen.sent.last(SAVE)!.body.storeDeliveryRulesList as { id?: number }[]
  const known = sent.flatMap(({ id }) => id ?? [])
  expect([sent.length, known.length, new Set(known).size]).toEqual([bands + 1, bands, bands])
})
