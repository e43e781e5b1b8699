/** Form for a room in a shared home. */
import { numberedOptions, jobPicker, leaseOptions, textOptions, orientations, sexPicker } from '../form/choices'
import { aboveZero, atLeastOne, type ListingFields } from '../form/fields'
import type { RoomDraft } from '../listingDraft'

type Card = ListingFields<RoomDraft>['cards'][number]

const room: Card['rows'] = [
  { as: 'text', type: 'price', name: 'areaSize', label: '房屋面积', required: true, placeholder: '请输入面积', unit: '㎡' },
  { as: 'options', name: 'orientation', label: '朝向', required: true, options: orientations, stacked: true },
]
const terms: Card = {
  title: '出租信息',
  rows: [
    { as: 'moveIn', name: 'moveInTime', label: '入住时间', required: true },
    { as: 'text', type: 'price', name: 'rent', label: '租金', required: true, placeholder: '请填写', unit: '月/元' },
    { as: 'payment', name: 'depositMonth', label: '支付方式', required: true },
    { as: 'options', name: 'minRentTime', label: '最短租期', required: true, options: leaseOptions, stacked: true },
  ],
}
const company: Card = {
  title: '室友要求',
  rows: [
    { as: 'wheel', name: 'sex', label: '性别要求', list: sexPicker },
    { as: 'wheel', name: 'job', label: '职业类型', list: jobPicker },
    { as: 'options', name: 'age', label: '年龄段', options: textOptions(['18-25', '26-30', '31-40', '41以上']), stacked: true },
    { as: 'ticks', name: 'habits', label: '作息习惯', note: '(可多选)', texts: ['作息规律', '早睡早起', '安静少访客', '不抽烟'] },
  ],
}
const more: Card = {
  title: '图片与补充信息',
  rows: [
    { as: 'pictures', name: 'houseImgList', label: '房源图片', required: true, note: '（最多10张）', max: 10, addText: '添加图片' },
    { as: 'tags', name: 'houseTipList', label: '房源标签', required: true, kind: 2 },
    { as: 'text', name: 'describe', label: '房源描述', placeholder: '请填写', lines: 3 },
  ],
}

/** For a room that is already rented out, the form only asks for what future flatmates want to know. */
export function roomForm({ rentStatus }: RoomDraft): ListingFields<RoomDraft> {
  const state: Card['rows'][number] = {
    as: 'options',
    name: 'rentStatus',
    label: '出租状态',
    options: numberedOptions(['待出租', '已出租']),
  }
  const rules: ListingFields<RoomDraft>['rules'] = [...aboveZero('areaSize', '请输入房屋面积'), ['orientation', '请选择朝向']]
  if (rentStatus === 2) return { cards: [{ title: '房间信息', rows: [state, ...room] }, company], rules }
  const type: Card['rows'][number] = {
    as: 'options',
    name: 'roomType',
    label: '类型',
    required: true,
    options: textOptions(['主卧', '次卧']),
  }
  return {
    cards: [{ title: '房间信息', rows: [state, ...room, type] }, terms, company, more],
    rules: [
      ...rules,
      ['roomType', '请选择类型'],
      ['moveInTime', '请选择入住时间'],
      ...aboveZero('rent', '请输入租金'),
      ['depositMonth', '请选择支付方式'],
      ['minRentTime', '请选择最短租期'],
      ['houseImgList', '请上传房源图片'],
      ...atLeastOne('houseTipList', '请选择房源标签'),
    ],
  }
}
