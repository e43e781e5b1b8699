import { expect, test } from 'vitest'
import { createPlatform } from '~platform/index'
import { certifications, profiles } from '~platform/domains/housing/records/people'
import { demoUser } from '~platform/domains/people/records'
import { makePicture } from '~test/device'
import { openPage, type Screen } from '~test/page'

const CENTRE = '/pagesA/house/mine/index'
const uploaded = expect.stringContaining('/uploads/')

async function upload(screen: Screen, ...boxes: string[]) {
  for (const box of boxes) {
    await screen.tap(box)
    await screen.pick(makePicture(box))
  }
}
const certification = ({ platform }: Screen, kind: string) => platform.db(certifications).find({ userId: demoUser.newcomer, kind } as never)

test('an agency applies for certification, and its back office opens after approval', async () => {
  const screen = await openPage(CENTRE, { as: 'new' })
  await screen.gone('切换商家页面')
  await screen.tap('去认证')
  await screen.tap('中介机构认证')
  await screen.type('机构名称', '城北房产')
  await screen.type('法人姓名', '王新')
  await screen.type('对公银行账户', '6222 0001')
  await screen.type('组织机构代码/统一社会信用代码', '9133X')
  await upload(screen, '法人身份证人像面', '法人身份证国徽页', '营业执照/经营证明', '办公场所证明')
  await screen.tap('确认')
  expect(screen.toasts().at(-1)).toBe('请上传房地产经纪机构备案证明')
  await upload(screen, '房地产经纪机构备案证明')
  await screen.tap('确认')
  await screen.see('入驻申请正在审核...')
  expect(certification(screen, 'agency')).toMatchObject({
    status: 3,
    papers: {
      type: 1,
      licenseCName: '城北房产',
      licenseLegalName: '王新',
      bankCAccount: '6222 0001',
      certOrg: '9133X',
      licenseLegalIdcardImageFront: uploaded,
      licenseLegalIdCardImageBack: uploaded,
      licenseImage: uploaded,
      certIns: uploaded,
      certOffice: uploaded,
    },
  })

  await screen.back()
  expect(screen.route().path).toBe(CENTRE)
  await screen.tap('去认证')
  await screen.tap('中介机构认证')
  expect(screen.toasts().at(-1)).toBe('审核中，请耐心等待...')
  certification(screen, 'agency')!.status = 2
  await screen.tap('去认证')
  await screen.tap('中介机构认证')
  await screen.see('中介机构端页面')
  await screen.gone('企业端页面')
})

test('a rejected company sees the reason, and submits a corrected application', async () => {
  const screen = await openPage(CENTRE, { as: 'seller' })
  const papers = screen.platform.db(certifications).find({ userId: demoUser.seller, kind: 'company' })!.papers
  await screen.tap('去认证')
  await screen.see(/企业认证\s*审核失败[^]*中介机构认证\s*认证通过[^]*中介人员认证\s*审核中/)
  await screen.tap('企业认证')
  await screen.see('营业执照缺章&法人身份证不清晰，请重新上传')
  await screen.tap('重新发起申请')
  await screen.tap('非法人')
  await screen.tap('确认')
  expect(screen.toasts().at(-1)).toBe('非法人需上传销售委托书')
  await upload(screen, '销售委托书', '商品房预售许可证', '项目开发备案证明')
  await screen.tap('删除项目开发备案证明')
  await screen.tap('确认')
  await screen.see('入驻申请正在审核...')
  expect(screen.sent.last('/house/business/register')!.body).toEqual({
    ...papers,
    identityType: 2,
    authorization: uploaded,
    certSale: uploaded,
    certRecord: '',
  })
})

test('an agent submits only the certificate of the chosen kind', async () => {
  const screen = await openPage('/pagesA/house/mine/entryCertify/person', { as: 'new' })
  await upload(screen, '上传房地产经纪人资格证')
  await screen.tap('房地产经纪人协理证')
  await screen.tap('确认')
  expect(screen.toasts().at(-1)).toBe('请上传房地产经纪人协理证')
  await upload(screen, '上传房地产经纪人协理证')
  await screen.tap('确认')
  await screen.see('入驻申请正在审核...')
  expect(certification(screen, 'agent')!.papers).toEqual({ agentQualificationCertificate: uploaded })
})

test('loads a certification status again after a failure', async () => {
  const screen = await openPage(CENTRE, { before: ({ fail }) => fail('/house/business/businessStatus') })
  await screen.tap('去认证')
  expect(screen.toasts()).toContain('正在获取认证信息...')
  screen.reply('/house/business/businessStatus', { code: 200, data: { status: 1 } })
  await screen.tap('去认证')
  await screen.tap('去认证')
  await screen.see('请选择认证方式')
})

test('a user without any certification record on the server can apply', async () => {
  const screen = await openPage(CENTRE, {
    before: ({ reply }) => {
      reply('/house/business/businessStatus', { code: 200, data: null })
      reply('/house/business/intermediaryStatus', { code: 200, data: {} })
    },
  })
  expect(screen.text()).not.toContain('点击重试')
  await screen.tap('去认证')
  await screen.see(/企业认证\s*未认证[^]*中介机构认证\s*未认证/)
  await screen.tap('企业认证')
  await screen.see('营业执照')
})

test('saves the whole profile and shows it at once, but not without a name', async () => {
  const platform = createPlatform()
  const screen = await openPage(CENTRE, { platform })
  await screen.tap('陈默')
  await screen.type('用户名（昵称）', '')
  await screen.tap('保存')
  expect([screen.toasts().at(-1), screen.route().path]).toEqual(['请填写用户名', '/pagesA/house/mine/edit/index'])
  await screen.type('用户名（昵称）', '陈默租房')
  await screen.type('电话', '13900000009')
  await screen.tap('点击更换头像')
  await screen.tap('上传新头像')
  await screen.pick(makePicture('me'))
  await screen.tap('关闭')
  await screen.tap('保存')
  await screen.see('商家入驻')
  await screen.see('陈默租房')
  expect(platform.db(profiles).get(demoUser.buyer)).toEqual({
    id: demoUser.buyer,
    username: '陈默租房',
    phone: '13900000009',
    avatar: uploaded,
  })

  // The next change replaces the whole profile, and no other user's.
  const others = () => platform.db(profiles).list(({ id }) => id !== demoUser.buyer)
  const before = structuredClone(others())
  const { avatar } = platform.db(profiles).get(demoUser.buyer)!
  await screen.tap('陈默租房')
  await screen.type('用户名（昵称）', '默默')
  await screen.type('电话', '13900000010')
  await screen.tap('点击更换头像')
  await screen.tap('上传新头像')
  await screen.pick(makePicture('me again'))
  await screen.tap('关闭')
  await screen.tap('保存')
  await screen.see('默默')
  expect(platform.db(profiles).get(demoUser.buyer)).toEqual({
    id: demoUser.buyer,
    username: '默默',
    phone: '13900000010',
    avatar: expect.not.stringContaining(avatar),
  })
  expect(others()).toEqual(before)
})

test.each([
  ['预约看房', '/pagesA/house/mine/prebookManage/index', '拒绝', '请选择拒绝原因', '请填写其他原因详细内容', '已拒绝，租客将收到通知'],
  ['我的预约', '/pagesA/house/mine/prebook/index', '取消预约', '请选择取消原因', '请输入其他原因', '这是示例内容'],
])('%s: asks for a reason before a visit is cancelled', async (_, page, act, missing, missingWords, done) => {
  const screen = await openPage(page)
  const toastAfter = async (...taps: string[]) => {
    for (const tap of taps) await screen.tap(tap)
    return screen.toasts().at(-1)
  }
  expect(await toastAfter(act, '确定')).toBe(missing)
  expect(await toastAfter('其他原因', '确定')).toBe(missingWords)
  await screen.back()
  expect(screen.route().path).toBe(page)
  await screen.tap(act)
  await screen.type(screen.query<HTMLInputElement>('input')!.placeholder, '临时出差')
  expect(await toastAfter('确定')).toBe(done)
})
