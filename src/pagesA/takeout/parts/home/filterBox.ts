import { computed, reactive, readonly, ref } from 'vue'
import type { NearbyFilter } from '@/api/localShops'
import type { Range } from '@/components/form/range'

export const deliveries = [
  { text: 'Orvane快送', value: 1 },
  { text: '商家自送', value: 2 },
  { text: '外卖自取', value: 3 },
] as const

export const distances = ['1km', '2km', '3km', '5km'].map((value) => ({ text: `${value}内`, value }))

interface FilterChoices {
  delivery?: 1 | 2 | 3
  distance?: string
  /** Range of the average spend in yuan. */
  spend: Range
}

type ShopFilter = Required<Pick<NearbyFilter, 'dis' | 'avg' | 'trans1' | 'trans2' | 'trans3'>>

const toFilter = ({ delivery, distance = '5km', spend }: FilterChoices): ShopFilter => ({
  dis: distance,
  avg: [...spend],
  trans1: delivery === 1 ? 1 : 0,
  trans2: delivery === 2 ? 1 : 0,
  trans3: delivery === 3 ? 1 : 0,
})

const noChoices = (): FilterChoices => ({ spend: [0, 100] })
const noFilter = (): ShopFilter => ({ ...toFilter(noChoices()), avg: [] })

export type FilterBox = ReturnType<typeof useFilterBox>

/** The choices in the filter panel, and the filter of the lists, which follows them on "确定". */
export function useFilterBox() {
  const isOpen = ref(false)
  const choices = ref(noChoices())
  let confirmed = noChoices()
  const filter = ref(noFilter())
  const isFiltering = computed(() => {
    const { dis, avg, trans1, trans2, trans3 } = filter.value
    return dis !== '5km' || !!(trans1 || trans2 || trans3) || !['', '0,100'].includes(String(avg))
  })

  return reactive({
    isOpen: readonly(isOpen),
    choices,
    filter,
    isFiltering,
    open: () => (isOpen.value = true),
    choose: (choice: Partial<FilterChoices>) => Object.assign(choices.value, choice),
    /** Leaves the panel open and the list unchanged. */
    clear() {
      choices.value = noChoices()
    },
    cancel() {
      isOpen.value = false
      choices.value = { ...confirmed }
    },
    confirm() {
      confirmed = { ...choices.value }
      isOpen.value = false
      filter.value = toFilter(confirmed)
    },
    /** Called when the location changes. */
    reset() {
      choices.value = noChoices()
      confirmed = noChoices()
      filter.value = noFilter()
    },
  })
}
