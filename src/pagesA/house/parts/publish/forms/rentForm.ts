/** Form for a whole home for rent. */
import { leaseOptions, orientations } from '../form/choices'
import { aboveZero, floorRule, atLeastOne, type ListingFields } from '../form/fields'
import type { RentDraft } from '../listingDraft'

export const rentForm: ListingFields<RentDraft> = {
  cards: [
    {
      title: '房源信息',
      rows: [
        { as: 'text', name: 'title', label: '房源标题', required: true, placeholder: '简要描述（10~30字内）', maxlength: 30 },
        { as: 'region', name: 'areaString', label: '当前城区', required: true, placeholder: '选择城区名称' },
        { as: 'text', name: 'communityName', label: '小区', required: true, placeholder: '请填写小区名称或地址', maxlength: 30 },
        { as: 'text', type: 'price', name: 'areaSize', label: '房屋面积', required: true, placeholder: '请输入面积', unit: '㎡' },
        { as: 'layout', name: 'room', label: '户型', required: true },
        { as: 'options', name: 'orientation', label: '朝向', required: true, options: orientations, stacked: true },
        { as: 'buildingNumber', name: 'buildingNumber', label: '楼栋号' },
        { as: 'floors', name: 'floor', label: '楼层' },
      ],
    },
    {
      title: '出租信息',
      rows: [
        { as: 'viewingTime', name: 'viewHouseTimeText', label: '看房时间', required: true },
        { as: 'moveIn', name: 'moveInTime', label: '入住时间', required: true },
        { as: 'text', type: 'price', name: 'rent', label: '租金', required: true, placeholder: '请填写', unit: '月/元' },
        { as: 'text', type: 'price', name: 'managementFee', label: '物业费', required: true, placeholder: '请填写', unit: '季/元' },
        { as: 'text', type: 'finePrice', name: 'waterBill', label: '水费', required: true, placeholder: '请填写', unit: '元/吨' },
        { as: 'text', type: 'finePrice', name: 'electricityBill', label: '电费', required: true, placeholder: '请填写', unit: '元/度' },
        { as: 'payment', name: 'depositMonth', label: '支付方式', required: true },
        { as: 'options', name: 'minRentTime', label: '最短租期', required: true, options: leaseOptions, stacked: true },
      ],
    },
    {
      title: '图片与补充信息',
      rows: [
        { as: 'facilities', name: 'houseFacilityList', label: '房源设施', required: true, kind: 1 },
        { as: 'pictures', name: 'houseImgList', label: '房源图片', required: true, note: '（最多10张）', max: 10, addText: '添加图片' },
        { as: 'tags', name: 'houseTipList', label: '房源标签', required: true, note: '（最多可添加4个）', kind: 1, max: 4 },
        { as: 'text', name: 'describe', label: '房源描述', placeholder: '核心亮点...', lines: 3 },
      ],
    },
  ],
  rules: [
    ['title', '请输入房源标题'],
    ['areaString', '请选择城区名称'],
    ['communityName', '请输入小区名称'],
    ...aboveZero('areaSize', '请输入房屋面积'),
    floorRule,
    ['room', '请选择户型', (room: number) => room > 0],
    ['orientation', '请选择朝向'],
    ['viewHouseTimeText', '请选择看房时间'],
    ['moveInTime', '请选择入住时间'],
    ...aboveZero('rent', '请输入租金'),
    ...aboveZero('managementFee', '请输入物业费'),
    ...aboveZero('waterBill', '请输入水费'),
    ...aboveZero('electricityBill', '请输入电费'),
    ['depositMonth', '请选择支付方式'],
    ['minRentTime', '请选择最短租期'],
    ...atLeastOne('houseTipList', '请选择房源标签'),
    ['houseImgList', '请上传房源图片'],
  ],
}
