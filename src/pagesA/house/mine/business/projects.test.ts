import { expect, test } from 'vitest'
import { findError } from '@/components/form/formCheck'
import { globalStore } from '@/core/store'
import { makePicture } from '~test/device'
import { openPage, type Screen } from '~test/page'
import { toDate } from '../../parts/projects/dates'
import { checkCompanyProjects, companyProjectValues, newProject, type CompanyProject } from '../../parts/projects/projects'

const FIRST = '/pagesA/house/mine/business/company/add/index'
/** The list of projects that all pages share. */
const shared = () => globalStore.house.companyAddBuildingInfoList as CompanyProject[]
const uploaded = expect.stringContaining('/uploads/')

const choose = (screen: Screen, row: string, option: string) =>
  screen.tap(screen.queryAll(`[role=radiogroup][aria-label="${row}"] > button`).find(({ textContent }) => textContent!.trim() === option)!)
const fill = async (screen: Screen, fields: Record<string, string>) => {
  for (const [label, text] of Object.entries(fields)) await screen.type(label, text)
}
/** Uploads a picture in the row with this label. */
async function upload(screen: Screen, row: string) {
  const found = screen.queryAll('.field').find(({ textContent }) => textContent!.startsWith(row))!
  await screen.tap(found.querySelector('[aria-label="添加文件"]')!)
  await screen.pick(makePicture(row))
}

test('a company fills in a new building with its phases and layouts', async () => {
  const screen = await openPage(FIRST, { as: 'seller' })
  await fill(screen, { 楼盘名称: '晴川里', 街道填写: '桂花路' })
  for (const step of ['城市选择', '浙江省', '宁波市']) await screen.tap(step)
  // The test environment cannot read videos.
  shared()[0]!.videosUrl = ['/film.mp4']
  await upload(screen, '楼盘区位图')

  await screen.tap('更多楼盘设置')
  await screen.tap('新时刻')
  await screen.tap('新时刻')
  await choose(screen, '销售状态', '售罄')
  await fill(screen, { 参考价: '31000', 占地面积: '5400', 建筑面积: '8100', 容积率: '2.5', 绿化率: '35', 车位数: '120', 物业管理费: '3.2' })
  for (const step of ['开盘时间', '2', '0', '2', '7', '确认']) await screen.tap(step)
  expect(screen.toasts().at(-1)).toBe('请输入正确的日期')
  for (const step of ['月份', '5', '日期', '3', '1', '确认']) await screen.tap(step)
  for (const [row, option] of Object.entries({ 建筑类型: '高层', 供电类型: '工业电' }))
    for (const step of [row, option, '确定']) await screen.tap(step)
  for (const [row, option] of Object.entries({ 产权年限: '50年', 工程进度: '已竣工', 供水类型: '农业用水' }))
    await choose(screen, row, option)

  await screen.tap('添加户型')
  for (const step of ['户型', '3室', '2厅', '1卫', '确定']) await screen.tap(step)
  await choose(screen, '朝向', '西')
  await fill(screen, { 面积: '89.5', 单价: '30500' })
  await screen.tap('确定')
  expect(screen.toasts().at(-1)).toBe('请上传户型图')
  await upload(screen, '户型图')
  await screen.tap('确定')
  await screen.see('户型1 | 户型1 3室2厅1卫 西 89.5')
  await screen.tap('上架状态')
  await screen.see('当前分期已下架')
  await screen.tap('确定')

  await screen.tap('发布')
  expect(screen.toasts().at(-1)).toBe('请上传 楼盘1 图片')
  await upload(screen, '楼盘图片')
  await screen.tap('发布')
  await screen.see('楼盘暂未开放发布')
  await screen.tap('留在本页')
  expect(shared()).toEqual([
    {
      id: 1,
      buildingName: '晴川里',
      city: '宁波市',
      street: '桂花路',
      showPhotosList: true,
      videosUrl: ['/film.mp4'],
      areaPhotosUrl: [uploaded],
      buildingPhotosUrl: [uploaded],
      buildingInfoList: [
        { id: 1, shelfStatus: 1, saleStatus: 0, houseTypeList: [] },
        {
          id: 2,
          shelfStatus: 0,
          saleStatus: 2,
          price: '31000',
          openTime: '2027-5-31',
          floorArea: '5400',
          buildingArea: '8100',
          buildingType: '高层',
          propertyRightsTerm: '50年',
          floorAreaRatio: '2.5',
          greeningRate: '35',
          constructionProgress: '已竣工',
          parkingCount: '120',
          electricType: '工业电',
          waterType: '农业用水',
          propertyManagementFee: '3.2',
          houseTypeList: [{ id: 1, room: 3, living: 2, bath: 1, orientation: '西', area: '89.5', price: '30500', photos: [uploaded] }],
        },
      ],
    },
  ])
})

test('changes to a layout apply only after confirmation, and keep its position in the list', async () => {
  const screen = await openPage(FIRST, { as: 'seller' })
  const [project] = shared()
  const type = (id: number, area: string) => ({
    id,
    room: 2,
    living: 1,
    bath: 1,
    orientation: '东',
    area,
    price: '9000',
    photos: ['/a.png'],
  })
  project!.buildingInfoList = [{ id: 1, shelfStatus: 1, saleStatus: 0, houseTypeList: [type(1, '70'), type(2, '80')] }]
  await screen.tap('更多楼盘设置')
  const change = async (area: string) => {
    await screen.tap('修改', { near: '户型2 2室' })
    await screen.type('面积', area)
  }
  await change('81')
  await screen.back()
  await screen.tap('离开')
  await screen.see('东 80')
  await change('82')
  await screen.tap('确定')
  expect(project!.buildingInfoList[0]!.houseTypeList).toEqual([type(1, '70'), type(2, '82')])

  for (const step of ['管理', '删除', '确定', '完成']) await screen.tap(step)
  await screen.see('户型1 | 户型1 2室1厅1卫 东 82')
})

test('removes an empty building at once, and a filled-in one only after confirmation', async () => {
  const screen = await openPage(FIRST, { as: 'seller' })
  const known = () => shared().map(({ id, buildingName }) => `${id} ${buildingName ?? ''}`)
  await screen.tap('添加楼盘')
  await screen.tap('添加楼盘')
  await screen.type('楼盘名称', '远山', { at: 1 })
  await screen.tap('删除', { near: '楼盘1' })
  expect(known()).toEqual(['2 远山', '3 '])
  await screen.tap('删除', { near: '楼盘1' })
  await screen.tap('取消')
  await screen.tap('添加楼盘')
  expect(known()).toEqual(['2 远山', '3 ', '4 '])
  await screen.tap('删除', { near: '楼盘1' })
  await screen.tap('确定')
  expect(known()).toEqual(['3 ', '4 '])
})

test('the page of a building that no longer exists leads back to the first page', async () => {
  const screen = await openPage('/pagesA/house/mine/business/company/add/houseTypeInfo?bulidingIndex=0&buildingInfoIndex=0')
  await screen.see('楼盘名称')
  expect(screen.route().path).toBe(FIRST)
})

const complete = {
  ...newProject([]),
  buildingName: '晴川里',
  city: '宁波市',
  street: '桂花路',
  videosUrl: ['/a.mp4'],
  areaPhotosUrl: ['/a.png'],
  buildingPhotosUrl: ['/b.png'],
}
test.each([
  [{}, {}, undefined],
  [{ buildingPhotosUrl: [] }, { buildingName: '' }, '请上传 楼盘1 图片'],
  [{}, { buildingName: '', city: undefined }, '请填写 楼盘2 名称'],
  [{}, { city: undefined, street: '' }, '请选择 楼盘2 城市'],
  [{}, { street: '', videosUrl: [] }, '请填写 楼盘2 街道名称'],
  [{}, { videosUrl: [], areaPhotosUrl: [] }, '请上传 楼盘2 视频'],
  [{}, { areaPhotosUrl: [], buildingPhotosUrl: [] }, '请上传 楼盘2 区位图'],
])('two buildings with %j and %j give the message: %s', (first, second, message) => {
  const projects = [
    { ...complete, ...first },
    { ...complete, ...second },
  ]
  expect(findError(companyProjectValues(projects), checkCompanyProjects(projects))?.message).toBe(message)
})

test.each([
  ['2027', '2', '28', '2027-2-28'],
  ['2027', '2', '29', undefined],
  ['2027', '', '5', undefined],
  ['27', '5', '1', undefined],
  ['2027', '0', '1', undefined],
])('year %s, month %s and day %s give the date %s', (year, month, day, date) => expect(toDate({ year, month, day })).toBe(date))
