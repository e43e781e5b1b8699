import type { ListingTagGroup } from '@/api/houseListings'

const home = {
  家电: '热水器 洗衣机 空调 冰箱 电视 烤箱 电饭煲 风扇',
  家具: '床 衣柜 沙发 椅子 餐桌椅 书桌 茶几 鞋柜 储物柜',
  其他: '电梯 天然气 暖气 WIFI 智能门锁 防盗网 电动车充电位 充电桩',
}
const shop = { 基础设施: '客梯 上水 排烟管道 供暖 货梯 可增容电力 扶梯 220V 可明火 管道煤气' }

/** The facilities of shops, offices and the like, by `propertyType`. All homes use `home`. */
const premises: Record<number, Record<string, string>> = {
  6: shop,
  7: { 基础设施: '宽带 有线电视 水 电 电话 中央空调 电梯 免费车位 员工餐厅 安全监控' },
  8: shop,
  9: { 基础设施: '高标仓 恒温恒湿 冷藏/冷冻 卸货平台 升降平台 货梯 24小时出入 安防监控 甲级防火 货架系统 分拣区域' },
  10: { 基础设施: '产权车位 充电桩 机械车位 子母车位 监控覆盖 临近电梯 独立产权证 专属地锁 顶棚/室内 超大尺寸' },
  11: { 基础设施: '七通一平 已围挡 水电接口 排水排污 天然气接口 光纤到户 无建筑物' },
}

/** Words in the title or the tags of a listing, and the facilities that they promise. */
const implied: [says: RegExp, has: string][] = [
  [/拎包入住|精装/, '床 衣柜 沙发'],
  [/拎包入住|家电齐全/, '热水器 洗衣机 空调 冰箱 电视'],
  [/WIFI/, 'WIFI'],
  [/充电桩/, '充电桩'],
  [/产权车位/, '产权车位'],
  [/子母车位/, '子母车位'],
]
/** Buildings have a lift from this number of floors on. */
const FLOORS_WITH_LIFT = 7
/** The only facilities of an unfinished home. */
const inShell = ['电梯', '天然气', '防盗网']

interface ListingFeatures {
  propertyType: number
  totalFloor: number
  /** The listing's title and tags. */
  text: string
  isShell: boolean
}

/** The facilities of a demo listing. They vary with `index`, and agree with its floors, tags and pictures. */
export function demoFacilities({ propertyType, totalFloor, text, isShell }: ListingFeatures, index: number): ListingTagGroup[] {
  const needed = implied.flatMap(([says, has]) => (says.test(text) ? has.split(' ') : []))
  const isSelected = (name: string, byChance: boolean) => {
    if (name === '电梯') return totalFloor >= FLOORS_WITH_LIFT
    if (isShell && !premises[propertyType]) return inShell.includes(name)
    return byChance || needed.includes(name)
  }
  return Object.entries(premises[propertyType] ?? home).map(([name, texts], group) => ({
    id: group + 1,
    name,
    list: texts.split(' ').map((text, at) => ({ id: at + 1, name: text, select: isSelected(text, (index * 3 + at * 5 + group) % 7 < 4) })),
  }))
}
