import { expect, test } from 'vitest'
import { globalStore } from '@/core/store'
import { nav } from '@/kit/nav'
import { createPlatform } from '~platform/index'
import { demoUser } from '~platform/domains/people/records'
import { listingsOf } from '~platform/domains/housing/records/listings'
import { makePicture } from '~test/device'
import { openPage, type Screen } from '~test/page'
import { listOwnHouses } from '../own/listOwnHouses'
import type { SellDraft } from './listingDraft'
import { tickedNames } from './options'
import { toDraft } from './release'

const flats = ({ platform }: Pick<Screen, 'platform'>) =>
  platform.db(listingsOf.rent).list(({ ownerId, release }) => ownerId === demoUser.seller && release.properties.propertyType === 1)

/** One of the seller's listings, as a form shows it. */
function readFlat({ id, release }: ReturnType<typeof flats>[number]) {
  const { houseTipList, houseFacilityList, ...draft } = toDraft({ ...release, ilk: 'rent', properties: { ...release.properties, id } })
  return { ...draft, tags: tickedNames(houseTipList), facilities: tickedNames(houseFacilityList) }
}

const choose = (screen: Screen, row: string, option: string) =>
  screen.tap(screen.queryAll(`[role=radiogroup][aria-label="${row}"] > button`).find(({ textContent }) => textContent!.trim() === option)!)

async function upload(screen: Screen, box: string, ...names: string[]) {
  await screen.tap(box)
  await screen.pick(...names.map(makePicture))
}

test('publishes a flat for rent with every field of its form', async () => {
  const screen = await openPage('/pagesA/house/add/index', { as: 'seller' })
  await screen.tap('我要出租')
  await screen.type('房源标题', '桂花树下的两居室')
  for (const step of ['当前城区', '浙江省', '杭州市', '西湖区']) await screen.tap(step)
  await screen.type('小区', '秋香苑')
  await screen.type('房屋面积', '76.5')
  for (const step of ['户型', '2室', '1厅', '1卫', '确定']) await screen.tap(step)
  await choose(screen, '朝向', '西')
  await screen.tap('楼栋号')
  await screen.type('楼栋', '3')
  await screen.type('户室', '502')
  await screen.tap('确认')
  await screen.type('所在楼层', '5')
  await screen.type('总楼层', '11')
  await choose(screen, '入住时间', '自定义')
  for (const step of ['12月', '30日', '确定']) await screen.tap(step)
  // A chosen day can be changed.
  await choose(screen, '入住时间', `${new Date().getFullYear()}-12-30`)
  for (const step of ['31日', '确定']) await screen.tap(step)
  for (const [label, amount] of Object.entries({ 租金: '4300', 物业费: '280', 水费: '3.1025', 电费: '0.4883' }))
    await screen.type(label, amount)
  for (const step of ['支付方式', '1', '付', '3', '确认']) await screen.tap(step)
  await choose(screen, '最短租期', '6个月')
  for (const step of ['房源设施', '洗衣机', '电梯', '确定']) await screen.tap(step)
  await screen.see('已添加 2 个')
  await upload(screen, '添加文件', 'a', 'b')
  for (const step of ['+ 添加房源标签', '近地铁', '可做饭', '确定']) await screen.tap(step)
  await screen.type('房源描述', '窗外就是桂花树')
  await screen.tap('下一步')
  await upload(screen, '房本原件首页', 'c')
  await upload(screen, '房本原件信息页', 'd')
  await screen.tap('提交')
  await screen.see('认证信息正在审核')

  const picture = expect.stringContaining('/uploads/')
  expect(readFlat(flats(screen).at(-1)!)).toEqual({
    type: 'rent',
    id: expect.anything(),
    publishType: 1,
    papers: { houseBookIndexPageImg: picture, houseBookInfoPageImg: picture },
    title: '桂花树下的两居室',
    areaString: ['浙江省', '杭州市', '西湖区'],
    areaIds: [330000, 330100, 330106],
    communityName: '秋香苑',
    propertyType: 1,
    areaSize: '76.5',
    room: 2,
    living: 1,
    bath: 1,
    orientation: '西',
    buildingNumber: '3栋502室',
    floor: '5',
    totalFloor: '11',
    viewHouseTimeText: '随时看房',
    viewHouseTimeTemplate: [],
    moveInTime: { id: 2, time: `${new Date().getFullYear()}-12-31` },
    rent: '4300',
    managementFee: '280',
    waterBill: '3.1025',
    electricityBill: '0.4883',
    depositMonth: '1',
    payMonth: '3',
    minRentTime: 6,
    facilities: ['洗衣机', '电梯'],
    houseImgList: [picture, picture],
    tags: ['可做饭', '近地铁'],
    describe: '窗外就是桂花树',
  })
  await screen.back()
  expect(screen.route().path).toBe('/pagesA/house/index')
})

test.each([
  [false, '梧桐树下'],
  [true, '银杏树下'],
])('after a lost reply, publishes a home only once (as a business: %s), with its corrected title: %s', async (isBusiness, corrected) => {
  const platform = createPlatform()
  const screen = await openPage('/pagesA/house/add/sell/usedHouse', { as: 'seller', platform })
  const sales = () => platform.db(listingsOf.sale).list({ ownerId: demoUser.seller })
  const own = sales().find(({ release }) => release.properties.propertyType === 1)!
  const before = sales().length
  const draft = toDraft({ ...own.release, ilk: 'sale' }) as SellDraft
  // The first request signs in to the housing server.
  await listOwnHouses(1, 'sale', [], 1, 1)
  const submit = async (title: string) => {
    globalStore.house.setPrivateAddBuildingInfo({
      ...draft,
      id: undefined,
      publishType: undefined,
      title,
      houseDetailImgList: ['/uploads/own.png'],
      papers: { ...draft.papers, ownerIdFrontImg: '/a.png', ownerIdBackImg: '/b.png' },
    })
    await nav.push('/pagesA/house/add/houseCertify/index', { isBusiness })
    screen.loseReply('/house/releaseSecondHandHouseSale')
    await screen.tap('提交')
    expect(screen.route().path).toBe('/pagesA/house/add/houseCertify/index')
  }
  await submit('桂花树下')
  // Starting again publishes another home.
  await submit('梧桐树下')
  Object.assign(globalStore.house.privateAddBuildingInfo!, { title: corrected })
  await screen.tap('提交')
  await screen.see('认证信息正在审核')
  const titles = sales().map(({ release }) => release.properties.title)
  expect(titles.slice(before)).toEqual(['桂花树下', corrected])
})

const openForm = '/pagesA/house/add/rent/index'

test('editing a listing keeps its other fields, and submits it for review again', async () => {
  const platform = createPlatform()
  const own = flats({ platform }).find(({ status }) => status === 2)!
  const before = readFlat(own)
  const screen = await openPage(`${openForm}?ownId=${own.id}&ilk=rent`, { as: 'seller', platform })
  await screen.type('房源标题', '换了新沙发')
  await screen.tap('下一步')
  await screen.tap('提交')
  await screen.see('认证信息正在审核')
  expect([readFlat(own), own.status]).toEqual([{ ...before, title: '换了新沙发' }, 1])
})

test('somebody who leaves while a listing is being submitted still learns that it was', async () => {
  const platform = createPlatform()
  const own = flats({ platform }).find(({ status }) => status === 2)!
  const screen = await openPage(`${openForm}?ownId=${own.id}&ilk=rent`, { as: 'seller', platform })
  await screen.tap('下一步')
  const arrive = screen.hold('/house/release*')
  await screen.tap('提交')
  await screen.back()
  await arrive()
  expect([screen.route().path, screen.toasts()]).toEqual([openForm, ['房源已提交审核']])
})

test.each([
  ['is sent at once, although the first has got no reply yet', false],
  ['leaves the first as it is', true],
])('for somebody who has gone back to the form, a second home with the same pictures %s', async (_, hasArrived) => {
  const platform = createPlatform()
  const screen = await openPage('/pagesA/house/add/sell/usedHouse', { as: 'seller', platform })
  const sales = () => platform.db(listingsOf.sale).list({ ownerId: demoUser.seller })
  const own = sales().find(({ release }) => release.properties.propertyType === 1)!
  const before = sales().length
  const draft = {
    ...toDraft({ ...own.release, ilk: 'sale' }),
    id: undefined,
    publishType: undefined,
    title: '桂花树下',
    houseDetailImgList: ['/uploads/new.png'],
  }
  Object.assign(globalStore.house.privateAddBuildingInfo!, draft)
  await screen.tap('下一步')
  const arrive = screen.hold('/house/releaseSecondHandHouseSale')
  await screen.tap('提交')
  await screen.back()
  if (hasArrived) await arrive()
  await screen.type('房源标题', '梧桐树下')
  await screen.tap('下一步')
  await screen.tap('提交')
  await screen.see('认证信息正在审核')
  await arrive()
  const titles = sales().map(({ release }) => release.properties.title)
  expect(titles.slice(before).sort()).toEqual(['桂花树下', '梧桐树下'])
})

test('a business has to prove who the owner is, and documents in hidden boxes are submitted too', async () => {
  const platform = createPlatform()
  const own = flats({ platform }).find(({ status }) => status === 2)!
  const { houseBookIndexPageImg, houseBookInfoPageImg, otherInfoImg, ...properties } = own.release.properties
  own.release.properties = { ...properties, publishType: 2 }
  const screen = await openPage(`${openForm}?ownId=${own.id}&ilk=rent&isBusiness=true`, { as: 'seller', platform })
  await screen.tap('下一步')
  await screen.type('请填写产权人姓名', '林夏')
  await upload(screen, '身份证国徽面', 'back')
  await screen.tap('提交')
  for (const step of ['产权人证件类型', '护照', '确定', '提交']) await screen.tap(step)
  await upload(screen, '拍摄护照个人信息页', 'passport')
  await screen.tap('提交')
  await upload(screen, '房本原件首页', 'deed')
  // A document that was removed is not submitted.
  await upload(screen, '房本原件信息页', 'slip')
  await screen.tap(screen.queryAll('[aria-label="删除图片"]').at(-1)!)
  await screen.tap('其他认证材料')
  await screen.tap('提交')
  await upload(screen, '上传加盖银行公章的房本复印件\\银行抵押合同\\其他材料', 'copy')
  // Uploaded documents are kept when the user goes back to the form.
  await screen.back()
  await screen.tap('下一步')
  await screen.tap('提交')
  await screen.see('认证信息正在审核')
  expect(screen.toasts()).toEqual([
    '请上传产权人身份证人像面',
    '请上传产权人护照个人信息页',
    '请上传房本原件首页',
    '请上传加盖银行公章的房本复印件、银行抵押合同、其他材料',
  ])
  const picture = expect.stringContaining('/uploads/')
  expect(readFlat(own).papers).toEqual({
    ownerName: '林夏',
    ownerIdBackImg: picture,
    passportImg: picture,
    houseBookIndexPageImg: picture,
    otherInfoImg: picture,
  })
})

test('finishes the upload of a document after the user has gone back to the form', async () => {
  const platform = createPlatform()
  const own = flats({ platform }).find(({ status }) => status === 2)!
  const { houseBookInfoPageImg, ...properties } = own.release.properties
  own.release.properties = properties
  const screen = await openPage(`${openForm}?ownId=${own.id}&ilk=rent`, { as: 'seller', platform })
  await screen.tap('下一步')
  const arrive = screen.hold('/file/upload', { code: 200, data: { url: '/uploads/late.png' } })
  await screen.tap('房本原件信息页')
  await screen.pick(makePicture('late'))
  await screen.back()
  await screen.tap('下一步')
  await screen.see('上传中')
  await screen.back()
  await arrive()
  await screen.tap('下一步')
  await screen.tap('提交')
  await screen.see('认证信息正在审核')
  expect(readFlat(own).papers.houseBookInfoPageImg).toBe('/uploads/late.png')
})

test('looking at the viewing times without a change does not trigger the question on leaving', async () => {
  const screen = await openPage(openForm)
  await screen.tap('看房时间')
  await screen.see('模板1')
  await screen.back()
  await screen.back()
  expect(screen.route()?.path).not.toBe(openForm)
})

test('the form shows the viewing times of the selected template', async () => {
  const screen = await openPage(openForm)
  await screen.tap('看房时间')
  await screen.tap('添加模板')
  await screen.tap('保存')
  expect(screen.toasts()).toEqual(['请添加可预约时段'])
  for (const step of ['添加可预约时段', '添加可预约时段', '删除预约时间段1', '增加', '周末节假日', '24小时', '保存']) await screen.tap(step)
  await screen.see('工作日 09:00-10:00；周末节假日 全天')

  await screen.tap('看房时间')
  for (const step of ['复制', '确定', '修改模板名称']) await screen.tap(step)
  await screen.type('模板名称', '只在周末')
  for (const step of ['确定', '工作日', '删除预约时间段2', '保存']) await screen.tap(step)
  await screen.see('周末节假日 全天')
  await screen.tap('看房时间')
  await screen.see(/模板1\n+模板2\n+只在周末/)
  // Changes to the copy have not affected the original.
  for (const step of ['模板2', '工作日']) await screen.tap(step)
  await screen.see('预约时间段2')
  for (const step of ['删除', '确定', '保存']) await screen.tap(step)
  await screen.see('随时看房')
})

test('leaves missing parts out of the building number', async () => {
  const screen = await openPage(openForm)
  await screen.tap('楼栋号')
  await screen.type('楼栋', '3')
  await screen.type('单元', '2')
  await screen.tap('无单元')
  await screen.type('户室', '502')
  await screen.tap('确认')
  await screen.see('3栋502室')
})

test('allows four tags at most, and needs no confirmation for changes after the first choice', async () => {
  const screen = await openPage(openForm)
  await screen.tap('+ 添加房源标签')
  await screen.tap('可做饭')
  await screen.back()
  await screen.tap('+ 添加房源标签')
  for (const tag of ['有空调', '近地铁', '近公园', '可议价', '新装修', '近公园', '新装修', '确定']) await screen.tap(tag)
  expect(screen.toasts()).toEqual(['最多可选 4 个标签'])
  await screen.tap('添加房源标签')
  await screen.tap('有空调')
  await screen.back()
  await screen.see(/新装修\s*近地铁\s*可议价\s*\+/)
  await screen.back()
  await screen.tap('继续填写')
  expect(screen.route().path).toBe(openForm)
})
