import { computed, ref } from 'vue'
import type { ProdDetailRow } from '@/api/takeoutSellerGoods'
import { useLeave } from '@/components/form/useLeave'
import { useBusy } from '@/core/busy'
import { useLoaded } from '@/core/loaded'
import { succeeds, needList, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import { toast } from '@/kit/feedback'
import { nav } from '@/kit/nav'
import { onBackPress } from '@/kit/page'

interface DetailedGoods {
  prodId?: Id
  qmProdDetailsDescriptionList?: ProdDetailRow[]
}

interface DetailServer {
  list: (goods: { prodId: Id }) => Promise<ApiRows<ProdDetailRow>>
  save: (details: { list: ProdDetailRow[] }) => Promise<ApiResponse>
}

/**
 * The table of details that buyers read about goods. For existing goods it is saved on its own, for new ones together with them.
 * `titles` are the rows that new goods start with.
 */
export function useDetailRows(goods: DetailedGoods, server: DetailServer, titles: readonly string[] = []) {
  const prodId = goods.prodId || ''
  const toRow = (title = ''): ProdDetailRow => ({ title, description: '', prodId })

  const rows = ref<ProdDetailRow[]>()
  /** Edited in place, so the goods keep what is typed. */
  const draftRows = prodId ? undefined : goods.qmProdDetailsDescriptionList
  const loaded = useLoaded(async () => {
    if (prodId) rows.value = await needList(server.list({ prodId }))
    else rows.value = draftRows?.length ? draftRows : titles.map(toRow)
  })

  const leave = useLeave()
  const [save, isSaving] = useBusy(async () => {
    const list = rows.value!
    if (!list.length) return toast('请新增商品详情', 2000)
    if (prodId && !(await succeeds(server.save({ list })))) return
    Object.assign(goods, { qmProdDetailsDescriptionList: list })
    if (prodId) await leave('保存成功', { after: 0 })
    else nav.back()
  })
  // While saving, going back is blocked: the editor would not have the new rows yet, and would later save the old ones over them.
  onBackPress(() => isSaving.value)

  /** What would be lost on leaving the page. */
  const unsaved = computed(() => (draftRows?.length || isSaving.value ? undefined : rows.value))

  return { rows, unsaved, loaded, add: () => rows.value!.push(toRow()), save, isSaving }
}
