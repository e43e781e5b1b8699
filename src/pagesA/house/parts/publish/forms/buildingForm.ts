/** Form for a shop or office, for rent or for sale. */
import { numberedOptions, shopTypePicker } from '../form/choices'
import { aboveZero, floorRule, atLeastOne, type ListingFields } from '../form/fields'
import { isForRent, isShop, type BuildingDraft } from '../listingDraft'

type Fields = ListingFields<BuildingDraft & BuildingDraft['storeInfo'] & BuildingDraft['officeInfo']>
type Rows = Fields['cards'][number]['rows']
type Rules = Fields['rules']

/** Rows and rules that differ between shops and offices. */
interface Kind {
  /** Key in `houseFacilityTable`. */
  facilities: number
  about: Rows
  terms: Rows
  rules: Rules
}

const yesNo = numberedOptions(['是', '否'])
const areaSize: Rows = [
  { as: 'text', type: 'price', name: 'areaSize', label: '建筑面积', required: true, placeholder: '请输入面积', unit: '㎡' },
]
const priceOf = (of: 'storeInfo' | 'officeInfo'): Rows => [
  { as: 'text', type: 'finePrice', of, name: 'price', label: '售价', required: true, placeholder: '请输入', unit: '万元' },
]
const priceRules: Rules = [...aboveZero('price', '请输入有效的售价')]

function shop(draft: BuildingDraft): Kind {
  const of = 'storeInfo'
  const fee: Rows = [
    { as: 'text', type: 'finePrice', of, name: 'transferFee', label: '转让费', required: true, placeholder: '请填写', unit: '万元' },
  ]
  const feeRules: Rules = [['transferFee', '请输入转让费']]
  const billRules: Rules = [
    ['waterBill', '请输入水费'],
    ['electricityBill', '请输入电费'],
  ]
  const isTransferred = draft.storeInfo.isTransferId === 1
  return {
    facilities: 2,
    about: [
      { as: 'floors', of, name: 'floor', label: '楼层' },
      { as: 'wheel', of, name: 'storeType', label: '商铺类型', required: true, list: shopTypePicker },
      ...areaSize,
      { as: 'dimensions', of, name: 'cubicContent', label: '面宽/层高/进深' },
      ...(isForRent(draft) ? [] : priceOf(of)),
      { as: 'options', of, name: 'isTransferId', label: '是否转让', required: true, options: yesNo },
      ...(isTransferred ? fee : []),
    ],
    terms: [
      { as: 'text', type: 'finePrice', of, name: 'waterBill', label: '水费', required: true, placeholder: '请填写', unit: '元/吨' },
      { as: 'text', type: 'finePrice', of, name: 'electricityBill', label: '电费', required: true, placeholder: '请填写', unit: '元/度' },
    ],
    rules: [['storeType', '请选择商铺类型'], ...(isTransferred ? feeRules : []), ...(isForRent(draft) ? billRules : priceRules)],
  }
}

function office(draft: BuildingDraft): Kind {
  const of = 'officeInfo'
  const termRules: Rules = [['isIncludePropertyFee', '请选择是否含物业费']]
  return {
    facilities: 3,
    about: [
      { as: 'floors', of, name: 'floor', label: '楼层' },
      {
        as: 'options',
        of,
        name: 'decoration',
        label: '装修情况',
        required: true,
        options: numberedOptions(['精装', '简装', '毛坯']),
        stacked: true,
      },
      { as: 'officeType', of, name: 'officeType', label: '类型', required: true },
      ...areaSize,
      { as: 'text', type: 'price', of, name: 'efficiencyRate', label: '得房率', required: true, placeholder: '请输入得房率', unit: '%' },
      { as: 'options', of, name: 'isSplit', label: '是否分割', required: true, options: yesNo },
      { as: 'options', of, name: 'isRegister', label: '是否注册', required: true, options: yesNo },
      ...(isForRent(draft) ? [] : priceOf(of)),
    ],
    terms: [{ as: 'options', of, name: 'isIncludePropertyFee', label: '含物业费', options: numberedOptions(['含有', '不含有']) }],
    rules: [
      ['officeType', '请选择写字楼类型'],
      ['decoration', '请选择装修情况'],
      ['efficiencyRate', '请填写得房率'],
      ['isSplit', '请选择是否分割'],
      ['isRegister', '请选择是否注册'],
      ...(isForRent(draft) ? termRules : priceRules),
    ],
  }
}

const rentRules: Rules = [...aboveZero('rent', '请输入有效的租金'), ['depositMonth', '请选择押付方式']]

export function buildingForm(draft: BuildingDraft): Fields {
  const { facilities, about, terms, rules } = isShop(draft) ? shop(draft) : office(draft)
  const rent: Fields['cards'][number] = {
    title: '出租信息',
    rows: [
      { as: 'text', type: 'price', name: 'rent', label: '租金', required: true, placeholder: '请输入', unit: '元/月' },
      { as: 'payment', name: 'depositMonth', label: '押付方式', required: true },
      ...terms,
      { as: 'lease', name: 'rentPeriod', label: '起租期/免租期' },
    ],
  }
  return {
    cards: [
      {
        title: '房源信息',
        rows: [
          { as: 'text', name: 'title', label: '房源标题', required: true, placeholder: '简要描述(30字内)', maxlength: 30 },
          { as: 'region', name: 'areaString', label: '当前城市', required: true, placeholder: '城市名称，如北京' },
          { as: 'text', name: 'address', label: '地址', required: true, placeholder: '请输入地址' },
          ...about,
        ],
      },
      ...(isForRent(draft) ? [rent] : []),
      {
        title: '房源展示',
        rows: [
          { as: 'facilities', name: 'houseFacilityList', label: '房源设施', required: true, kind: facilities },
          { as: 'pictures', name: 'houseImgList', label: '房源图片', required: true, note: '（最多10张）', max: 10, addText: '添加图片' },
          { as: 'tags', name: 'houseTipList', label: '房源标签', required: true, note: '（最多可添加5个）', kind: 4, max: 5 },
          { as: 'text', name: 'describe', label: '房源描述', placeholder: '请填写', lines: 3 },
        ],
      },
    ],
    rules: [
      ['title', '请输入房源标题'],
      ['areaString', '请选择当前城市'],
      ['address', '请输入地址'],
      floorRule,
      ...aboveZero('areaSize', '请输入有效的建筑面积'),
      ...(isForRent(draft) ? rentRules : []),
      ...atLeastOne('houseFacilityList', '请选择房源设施'),
      ['houseImgList', '请上传房源图片'],
      ...atLeastOne('houseTipList', '请选择房源标签'),
      ...rules,
    ],
  }
}
