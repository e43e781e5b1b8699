import { nextTick, onMounted, watch } from 'vue'
import type { PickerInstance } from 'vant'

const chosenIn = (wheel: Element) => wheel.querySelector<HTMLElement>('[aria-selected=true]')

function turnByKey(event: KeyboardEvent) {
  const row = (event.target as Element).closest<HTMLElement>('li')
  if (!row) return
  const wheels = [...(event.currentTarget as Element).querySelectorAll('ul')]
  const beside = (step: number) => wheels[wheels.indexOf(row.parentElement as HTMLUListElement) + step]
  const aims: Record<string, () => Element | null | undefined> = {
    Enter: () => row,
    ' ': () => row,
    ArrowUp: () => row.previousElementSibling,
    ArrowDown: () => row.nextElementSibling,
    ArrowLeft: () => beside(-1) && chosenIn(beside(-1)!),
    ArrowRight: () => beside(1) && chosenIn(beside(1)!),
  }
  const aim = aims[event.key]
  if (!aim) return
  event.preventDefault()
  const aimed = aim() as HTMLElement | null | undefined
  aimed?.focus({ preventScroll: true })
  aimed?.click()
}

/**
 * Vant's wheels turn under a finger alone. This makes each a list that is one stop of the Tab key: the arrows turn it, or go
 * to the next one. `turned` is what makes the wheels change.
 */
export function useWheelKeys(picker: () => PickerInstance | null, turned: () => unknown) {
  function nameRows() {
    const wheels = (picker()?.$el as HTMLElement | undefined)?.querySelectorAll('ul') ?? []
    for (const wheel of wheels) {
      wheel.setAttribute('role', 'listbox')
      // "2026年" is on the wheel of the "年".
      wheel.setAttribute('aria-label', wheel.textContent!.replace(/^\d+(\D*).*/s, '$1') || '请选择')
      for (const row of wheel.querySelectorAll('li')) {
        const isChosen = row.matches('.van-picker-column__item--selected')
        row.setAttribute('role', 'option')
        row.setAttribute('aria-selected', String(isChosen))
        row.tabIndex = isChosen ? 0 : -1
      }
    }
  }
  onMounted(nameRows)
  watch(turned, () => nextTick(nameRows), { deep: true })
  return turnByKey
}
