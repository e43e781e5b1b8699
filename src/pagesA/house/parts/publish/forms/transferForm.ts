/** Form for transferring a shop business. */
import { numberedOptions, shopTypeNamePicker } from '../form/choices'
import { aboveZero, floorRule, atLeastOne, type ListingFields } from '../form/fields'
import type { TransferDraft } from '../listingDraft'

export const transferForm: ListingFields<TransferDraft> = {
  cards: [
    {
      title: '房源信息',
      rows: [
        { as: 'text', name: 'title', label: '房源标题', required: true, placeholder: '简要描述(30字内)' },
        { as: 'text', name: 'address', label: '地址', required: true, placeholder: '请输入地址' },
        { as: 'floors', name: 'floor', label: '楼层' },
        { as: 'wheel', name: 'shopType', label: '商铺类型', required: true, list: shopTypeNamePicker },
        {
          as: 'options',
          name: 'shopNature',
          label: '商铺性质',
          required: true,
          options: numberedOptions(['商铺新房', '二手商铺']),
          stacked: true,
        },
        { as: 'text', type: 'price', name: 'areaSize', label: '建筑面积', required: true, placeholder: '请输入面积', unit: '㎡' },
        { as: 'text', type: 'finePrice', name: 'transferFee', label: '转让费', required: true, placeholder: '请输入', unit: '万元' },
        { as: 'dimensions', name: 'cubicContent', label: '面宽/层高/进深' },
      ],
    },
    {
      title: '出租信息',
      rows: [
        { as: 'text', type: 'price', name: 'rent', label: '租金', required: true, placeholder: '请输入', unit: '元/月' },
        { as: 'payment', name: 'depositMonth', label: '押付方式', required: true },
        { as: 'lease', name: 'rentPeriod', label: '起租期/免租期' },
      ],
    },
    {
      title: '房源联系人',
      rows: [
        { as: 'text', name: 'name', label: '姓名', required: true, placeholder: '请输入称呼' },
        { as: 'text', type: 'phone', name: 'phone', label: '电话', required: true, placeholder: '请输入联系电话' },
      ],
    },
    {
      title: '房源展示',
      rows: [
        { as: 'pictures', name: 'houseImgList', label: '房源图片', required: true, note: '（最多10张）', max: 10, addText: '添加图片' },
        { as: 'tags', name: 'houseTipList', label: '房源标签', required: true, kind: 4, max: 5 },
        { as: 'text', name: 'describe', label: '房源描述', placeholder: '请填写', lines: 3 },
      ],
    },
  ],
  rules: [
    ['title', '请输入房源标题'],
    ['address', '请输入地址'],
    floorRule,
    ...aboveZero('areaSize', '请输入有效的建筑面积'),
    ['shopType', '请选择商铺类型'],
    ['shopNature', '请选择商铺性质'],
    ...aboveZero('rent', '请输入有效的租金'),
    ['transferFee', '请输入有效的转让费'],
    ['depositMonth', '请选择押付方式'],
    ['name', '请输入联系人姓名'],
    ['phone', '请输入联系人电话'],
    ['houseImgList', '请上传房源图片'],
    ...atLeastOne('houseTipList', '请选择房源标签'),
  ],
}
