/** Form rows of a phase for planning and property management. */
import { textOptions } from '../publish/form/choices'
import type { ListingRow } from '../publish/form/fields'
import type { CompanyProjectPhase } from './projects'

type Row = ListingRow<keyof CompanyProjectPhase>

const amount = (name: Row['name'], label: string, unit?: string): Row => ({
  as: 'text',
  type: 'price',
  name,
  label,
  unit,
  placeholder: '请输入',
})
const options = (name: Row['name'], label: string, texts: readonly string[]): Row => ({
  as: 'options',
  name,
  label,
  options: textOptions(texts),
})
const wheel = (name: Row['name'], label: string, texts: readonly string[]): Row => ({
  as: 'wheel',
  name,
  label,
  list: { title: `请选择${label}`, button: '确定', options: textOptions(texts) },
})

export const phaseCards: readonly { title: string; rows: readonly Row[] }[] = [
  {
    title: '建筑规划',
    rows: [
      amount('floorArea', '占地面积', '㎡'),
      amount('buildingArea', '建筑面积', '㎡'),
      wheel('buildingType', '建筑类型', ['低层', '多层', '中高层', '高层', '超高层']),
      options('propertyRightsTerm', '产权年限', ['40年', '50年', '70年']),
      amount('floorAreaRatio', '容积率', '%'),
      amount('greeningRate', '绿化率', '%'),
      options('constructionProgress', '工程进度', ['在建中', '已竣工']),
    ],
  },
  {
    title: '物业信息',
    rows: [
      { ...amount('parkingCount', '车位数'), type: 'number' } as Row,
      wheel('electricType', '供电类型', ['民电', '工业电', '农业电', '大工业电']),
      options('waterType', '供水类型', ['民水', '工业用水', '农业用水']),
      amount('propertyManagementFee', '物业管理费', '元/㎡/月'),
    ],
  },
]
