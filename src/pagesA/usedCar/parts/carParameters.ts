/** The parameters that a car may have: label and key. */
import type { UsedCarParameters } from '@/api/cars'

const rows = [
  ['座位数', 'seat'], ['长度', 'length'], ['宽度', 'width'], ['高度', 'height'], ['重量', 'weight'], ['轴距', 'wheelbase'], ['类型', 'boxName'],
  ['档位个数', 'boxNum'], ['型号', 'model'], ['排量', 'displacement'], ['进气方式', 'inType'], ['容积', 'volume'], ['气缸排列方式', 'arrange'],
  ['气缸数', 'cylinderNum'], ['气门数', 'valveNum'], ['气门结构', 'valueModel'], ['最大马力', 'horsepower'], ['最大功率', 'kw'],
  ['最大功率转速', 'kwRpm'], ['最大扭矩', 'nm'], ['最大扭矩转数', 'nmRpm'], ['燃油标记', 'fuelMarking'], ['燃油形式', 'fuelType'],
  ['缸体材料', 'material'], ['百公里加速', 'speed'], ['百公里加速度', 'accelerate'], ['驱动方式', 'driveType'], ['车体结构', 'body'],
  ['前悬挂类型', 'frontSuspensionType'], ['后悬挂类型', 'rearSuspensionType'], ['助力类型', 'assistanceType'],
] as const // prettier-ignore

export const carParameterTable = rows.map(([cName, eName]) => ({ cName, eName }))

const labels = new Map<string, string>(carParameterTable.map(({ cName, eName }) => [eName, cName]))
const hidden = new Set(['id', 'carId'])

export interface ParameterGroup {
  title: string
  rows: { key: string; label: string; value: string }[]
}

/** The parameter groups of a car, in the server's order. Unknown keys get an empty label. */
export const toParameterGroups = (reply: UsedCarParameters): ParameterGroup[] =>
  reply.flatMap((record) =>
    Object.entries(record)
      .filter(([, values]) => values)
      .map(([title, values]) => ({
        title,
        rows: Object.entries(values!)
          .filter(([key]) => !hidden.has(key))
          .map(([key, value]) => ({ key, label: labels.get(key) ?? '', value: String(value ?? '') })),
      })),
  )
