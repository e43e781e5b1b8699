import { computed, ref } from 'vue'
import type { ProdDetailRow } from '@/api/takeoutSellerGoods'
import { useLeave } from '@/components/form/useLeave'
import { useBusy } from '@/core/busy'
import { useLoaded } from '@/core/loaded'
import { isTaken, needList, type ApiResponse, type ApiRows, type Id } from '@/core/request'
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
 * What buyers read about goods, as a table. That of saved goods is saved at once, that of new ones with them. `titles`:
 * the rows that new goods begin with.
 */
export function useDetailRows(goods: DetailedGoods, server: DetailServer, titles: readonly string[] = []) {
  const prodId = goods.prodId || ''
  const toRow = (title = ''): ProdDetailRow => ({ title, description: '', prodId })

  const rows = ref<ProdDetailRow[]>()
  /** These stay with the goods as they are typed. */
  const held = prodId ? undefined : goods.qmProdDetailsDescriptionList
  const loaded = useLoaded(async () => {
    if (prodId) rows.value = await needList(server.list({ prodId }))
    else rows.value = held?.length ? held : titles.map(toRow)
  })

  const leave = useLeave()
  const [save, isSaving] = useBusy(async () => {
    const list = rows.value!
    if (!list.length) return toast('请新增商品详情', 2000)
    if (prodId && !(await isTaken(server.save({ list })))) return
    Object.assign(goods, { qmProdDetailsDescriptionList: list })
    if (prodId) await leave('保存成功', { after: 0 })
    else nav.back()
  })
  // Without the rows that the server now has, the editor would save the former ones over them.
  onBackPress(() => isSaving.value)

  /** What would be lost with the page. */
  const unsaved = computed(() => (held?.length || isSaving.value ? undefined : rows.value))

  return { rows, unsaved, loaded, add: () => rows.value!.push(toRow()), save, isSaving }
}
