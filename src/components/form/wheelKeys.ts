import { nextTick, onMounted, watch } from 'vue'
import type { PickerInstance } from 'vant'

const chosenIn = (wheel: Element) => wheel.querySelector<HTMLElement>('[aria-selected=true]')

function turnByKey(event: KeyboardEvent) {
  const row = (event.target as Element).closest<HTMLElement>('li')
  if (!row) return
  const wheels = [...(event.currentTarget as Element).querySelectorAll('ul')]
  const beside = (step: number) => wheels[wheels.indexOf(row.parentElement as HTMLUListElement) + step]
  const targets: Record<string, () => Element | null | undefined> = {
    Enter: () => row,
    ' ': () => row,
    ArrowUp: () => row.previousElementSibling,
    ArrowDown: () => row.nextElementSibling,
    ArrowLeft: () => beside(-1) && chosenIn(beside(-1)!),
    ArrowRight: () => beside(1) && chosenIn(beside(1)!),
  }
  const findTarget = targets[event.key]
  if (!findTarget) return
  event.preventDefault()
  const target = findTarget() as HTMLElement | null | undefined
  target?.focus({ preventScroll: true })
  target?.click()
}

/**
 * Vant's wheels only react to touch. This makes them usable with the keyboard: each wheel is a single tab stop, and the arrow
 * keys turn it or move to the next one. The wheels are updated whenever `selected` changes.
 */
export function useWheelKeys(picker: () => PickerInstance | null, selected: () => unknown) {
  function labelWheels() {
    const wheels = (picker()?.$el as HTMLElement | undefined)?.querySelectorAll('ul') ?? []
    for (const wheel of wheels) {
      wheel.setAttribute('role', 'listbox')
      // A wheel with "2026年" is labelled "年".
      wheel.setAttribute('aria-label', wheel.textContent!.replace(/^\d+(\D*).*/s, '$1') || '请选择')
      for (const row of wheel.querySelectorAll('li')) {
        const isChosen = row.matches('.van-picker-column__item--selected')
        row.setAttribute('role', 'option')
        row.setAttribute('aria-selected', String(isChosen))
        row.tabIndex = isChosen ? 0 : -1
      }
    }
  }
  onMounted(labelWheels)
  watch(selected, () => nextTick(labelWheels), { deep: true })
  return turnByKey
}
