/** Tags and facilities that publishers can choose, by kind of property. */
import type { ListingTagGroup } from '@/api/houseListings'

/** Group names with their options, separated by spaces. */
type Groups = Record<string, string>

const rooms = '家电齐全 拎包入住 独立卫浴 可做饭 带阳台 新装修 成套家具 有空调 南北通透 燃气灶 WIFI 沙发 油烟机 暖气'
const surroundings = '近地铁 交通便利 近商超 近学校 近公园 环境安静'
const terms = '随时看房 长租优惠 支持短租 押一付一 房东直租 可议价 可养宠物'

export const houseTipTable: Record<number, Groups> = {
  1: { 房屋配置: rooms, 位置与配套: surroundings, 其他条件: terms },
  2: {
    房屋配置: rooms,
    位置与配套: surroundings,
    出租要求: '只限女生 一家人 不养宠物 禁烟',
    其他条件: `${terms} 有空调 半年起租 一年起租`,
  },
  3: { 标签选择: '满五唯一 学区房 地铁房 精装修 南北通透 带车位 送花园 急售 户型方正 视野好' },
  4: { 标签选择: '临街旺铺 商圈核心 高客流 可做餐饮 写字楼地标 灵活分割 近地铁' },
  5: { 标签选择: '独门独院 行车配套 环评齐全 可分割出租 物流便捷 带办公装修 政府园区 层高优越 电力充足' },
  6: { 标签选择: '高标仓 恒温恒湿 防火防盗 卸货平台 监控齐全' },
  7: { 标签选择: '产权车位 子母车位 充电桩车位 电梯直达 监控覆盖 宽散好停 临主干道 小区核心区 无遮挡' },
  8: { 标签选择: '七通一平 规划建设用地 工业用地 商业用地 仓储用地 交通便利 临主干道 政策支持 可分割' },
}

export const houseFacilityTable: Record<number, Groups> = {
  1: {
    家电: '热水器 洗衣机 空调 冰箱 电视 烤箱 电饭煲 风扇',
    家具: '床 衣柜 沙发 椅子 餐桌椅 书桌 茶几 鞋柜 储物柜',
    其他: '电梯 天然气 暖气 WIFI 智能门锁 防盗网 电动车充电位 充电桩',
  },
  2: { 基础设施: '客梯 上水 排烟管道 供暖 货梯 可增容电力 扶梯 220V 可明火 管道煤气' },
  3: { 基础设施: '宽带 有线电视 水 电 电话 中央空调 电梯 免费车位 员工餐厅 安全监控' },
  4: { 基础设施: '产权车位 充电桩 机械车位 子母车位 监控覆盖 临近电梯 独立产权证 专属地锁 顶棚/室内 超大尺寸' },
  5: { 基础设施: '七通一平 已围挡 水电接口 排水排污 天然气接口 光纤到户 无建筑物' },
  6: { 基础设施: '高标仓 恒温恒湿 冷藏/冷冻 卸货平台 升降平台 货梯 24小时出入 安防监控 甲级防火 货架系统 分拣区域' },
}

/**
 * Converts a table entry to groups of options, with the options that were chosen earlier already selected. An unknown kind has no
 * groups.
 */
export const toTagGroups = (groups: Groups = {}, ticked: readonly string[] = []): ListingTagGroup[] =>
  Object.entries(groups).map(([name, texts], at) => ({
    id: at + 1,
    name,
    list: texts.split(' ').map((text, place) => ({ id: place + 1, name: text, select: ticked.includes(text) })),
  }))

/** Names of the chosen options, in the order of the groups. */
export const tickedNames = (groups: readonly ListingTagGroup[]) =>
  groups.flatMap(({ list }) => list.filter(({ select }) => select).map(({ name }) => name))
