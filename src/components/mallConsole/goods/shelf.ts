/** What a seller can do with goods, depending on their state. */
import type { SellerGoodsFilter } from '@/api/storeGoods'
import type { Tab } from '@/components/list/TabRow.vue'

/** Off sale, or under review. */
export const IN_WAREHOUSE = '2'

export const shelfTabs: readonly Tab<SellerGoodsFilter['prodStatus']>[] = [
  { text: '已上架', value: '1' },
  { text: '仓库中', value: IN_WAREHOUSE },
  { text: '审核失败', value: '4' },
]

/** Indexed by status. */
export const shelfTexts = ['已下架', '已上架', '审核失败', '待审核', '违规']

/** Red if the seller has to act. */
export const shelfTones = [undefined, 'good', 'bad', undefined, 'bad'] as const

/** The changes that need a confirmation. `status` is the new status of the goods. Without one, they are deleted. */
export const shelfChanges = {
  删除: {},
  上架: { status: 3 },
  下架: { status: 0 },
  撤回: { status: 0 },
} as const satisfies Record<string, { status?: 0 | 3 }>
export type ShelfChange = keyof typeof shelfChanges

export type ShelfButton = ShelfChange | '查看' | '编辑' | '重新编辑'
export const isChange = (button: ShelfButton): button is ShelfChange => button in shelfChanges

/** The buttons to highlight. */
export const shelfTasks: readonly ShelfButton[] = ['上架', '重新编辑']

const buttons: readonly (readonly ShelfButton[])[] = [
  ['删除', '编辑', '上架'],
  ['下架'],
  ['删除', '重新编辑'],
  ['编辑', '撤回'],
  ['删除', '重新编辑'],
]

export function mallButtons(status: number, isSearch: boolean): readonly ShelfButton[] {
  const canView = Number(status) === 1 || (Number(status) === 2 && !isSearch)
  return [...(canView ? (['查看'] as const) : []), ...(buttons[status] ?? [])]
}
export const warehouseButtons = (status: number): readonly ShelfButton[] => ['查看', ...(buttons[status] ?? [])]
