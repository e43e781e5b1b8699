/** Form for a second-hand home for sale. */
import { numberedOptions, textOptions, orientations, propertyTypePicker, schoolZonePicker } from '../form/choices'
import { aboveZero, floorRule, atLeastOne, type ListingFields } from '../form/fields'
import type { SellDraft } from '../listingDraft'

const isFullFiveUnique = [
  { value: 1, text: '满足' },
  { value: 0, text: '不满足' },
]
const owners = textOptions(['本人', '亲属', '代理'])
const occupancies = textOptions(['空置', '自住', '租客在住'])

export const sellForm: ListingFields<SellDraft> = {
  cards: [
    {
      title: '基本信息',
      rows: [
        { as: 'text', name: 'title', label: '房源标题', required: true, placeholder: '简要描述（10~30字内）', maxlength: 30 },
        { as: 'region', name: 'areaString', label: '当前城市', required: true, placeholder: '城市名称，如北京' },
        { as: 'text', name: 'communityName', label: '小区', required: true, placeholder: '请填写小区名称或地址', maxlength: 30 },
        { as: 'text', type: 'price', name: 'areaSize', label: '建筑面积', required: true, placeholder: '请输入面积', unit: '㎡' },
        { as: 'buildingNumber', name: 'buildingNumber', label: '楼栋号' },
        { as: 'floors', name: 'floor', label: '楼层' },
        { as: 'layout', name: 'room', label: '户型', required: true },
        { as: 'wheel', name: 'propertyType', label: '房源类型', list: propertyTypePicker },
        { as: 'options', name: 'orientation', label: '朝向', required: true, options: orientations, stacked: true },
        {
          as: 'options',
          name: 'decoration',
          label: '装修情况',
          required: true,
          options: numberedOptions(['精装', '简装', '毛坯']),
          stacked: true,
        },
      ],
    },
    {
      title: '二手房信息',
      rows: [
        { as: 'viewingTime', name: 'viewHouseTimeText', label: '看房时间', required: true },
        { as: 'text', type: 'price', name: 'propertyAge', label: '房本年限', required: true, placeholder: '请填写', unit: '年' },
        { as: 'salePrice', name: 'price', label: '售价', required: true, placeholder: '请填写' },
        { as: 'options', name: 'isFullFiveUnique', label: '满五唯一', required: true, options: isFullFiveUnique },
        { as: 'wheel', name: 'schoolZone', label: '学区名额', list: schoolZonePicker },
        { as: 'options', name: 'ownerType', label: '权属人', required: true, options: owners, stacked: true },
        { as: 'options', name: 'propertyStatus', label: '房源状态', options: occupancies, stacked: true },
      ],
    },
    {
      title: '房源展示',
      rows: [
        { as: 'facilities', name: 'houseFacilityList', label: '房源设施', required: true, kind: 1 },
        {
          as: 'pictures',
          name: 'houseDetailImgList',
          label: '房屋细节图',
          required: true,
          note: '（最多10张）',
          max: 10,
          addText: '添加图片',
        },
        { as: 'pictures', name: 'houseTypeImgList', label: '户型图', required: true, note: '（最多10张）', max: 10, addText: '添加图片' },
        { as: 'pictures', name: 'exteriorImgList', label: '室外图', required: true, note: '（最多3张）', max: 3, addText: '添加图片' },
        { as: 'tags', name: 'houseTipList', label: '房源标签', required: true, kind: 3, max: 5 },
        { as: 'text', name: 'describe', label: '房源描述', placeholder: '请填写', lines: 3 },
      ],
    },
  ],
  rules: [
    ['title', '请输入房源标题'],
    ['areaString', '请选择城区名称'],
    ['communityName', '请输入小区名称'],
    ...aboveZero('areaSize', '请输入有效的建筑面积'),
    floorRule,
    ['room', '请选择户型', (room: number) => room > 0],
    ['orientation', '请选择朝向'],
    ['decoration', '请选择装修情况'],
    ['propertyAge', '请输入有效的房本年限'],
    ['propertyAge', '请输入有效的房本年限', (years: string) => Number(years) >= 0],
    ['isFullFiveUnique', '请选择满五唯一'],
    ['ownerType', '请选择权属人'],
    ['propertyStatus', '请选择房源状态'],
    ...aboveZero('price', '请输入有效的售价'),
    ['viewHouseTimeText', '请选择看房时间'],
    ['houseDetailImgList', '请上传房源细节图'],
    ['houseTypeImgList', '请上传户型图'],
    ['exteriorImgList', '请上传室外图'],
    ...atLeastOne('houseTipList', '请选择房源标签'),
  ],
}
