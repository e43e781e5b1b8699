/** What a merchant can do with goods, depending on their state. */
import type { Tab } from '@/components/list/TabRow.vue'

export const ON_SALE = 1
/** Off sale, or under review. */
export const IN_WAREHOUSE = 0

export const shelfTabs: readonly Tab<number>[] = [
  { text: '已上架', value: ON_SALE },
  { text: '仓库', value: IN_WAREHOUSE },
  { text: '审核失败', value: 2 },
]

/** Indexed by status. */
export const shelfTexts = ['未提交', '已上架', '审核失败', '审核中']
export const shelfTones = [undefined, 'good', 'bad'] as const

/** The status that goods get from each button. "删除" deletes them instead. */
export const newStatus = { 撤回: 0, 上架: 3, 下架: 0, 删除: undefined } as const
export type ShelfChange = keyof typeof newStatus
export type ShelfButton = ShelfChange | '编辑' | '查看'

const changes: readonly (readonly ShelfChange[])[] = [['上架', '删除'], ['下架'], ['上架', '删除'], ['撤回', '删除']]

/**
 * Goods can only be edited while they are off sale. The tab decides this, because the status on a card may have changed since the
 * list loaded.
 */
export const buttonsOf = (status: number, tab: number): readonly ShelfButton[] => [
  ...(tab === ON_SALE ? [] : (['编辑'] as const)),
  ...(changes[status] ?? []),
  '查看',
]
