/** Mounts a single component in a test, without a page around it. */
import { onTestFinished } from 'vitest'
import { createApp, h, nextTick, shallowReactive, shallowRef, type Component, type Slots } from 'vue'
import { pageKey } from '@/kit/page'

type Exposed = Record<string, unknown> & Record<string, (...args: unknown[]) => void>

export function mount(component: Component, props: Record<string, unknown> = {}, slots?: Partial<Slots> | Record<string, unknown>) {
  const currentProps = shallowReactive({ ...props })
  const instance = shallowRef<Exposed>()
  const keepInstance = (value: unknown) => {
    instance.value = value as Exposed
  }
  const app = createApp(() => h(component as never, { ...currentProps, ref: keepInstance }, slots as never))
  const backPress = new Set<() => boolean | void>()
  const hooks = { show: new Set(), hide: new Set(), backPress, reachBottom: new Set(), scroll: new Set(), retry: new Set() }
  app.provide(pageKey, { hooks, isShown: { value: false }, query: {}, route: { path: 'test', title: '测试页' } } as never)
  const element = document.body.appendChild(document.createElement('div'))
  app.mount(element)
  onTestFinished(() => {
    app.unmount()
    element.remove()
  })

  const find = (selector: string) => {
    const found = element.querySelector<HTMLElement>(selector)
    if (!found) throw new Error(`No ${selector} in ${element.innerHTML}`)
    return found
  }
  return {
    element,
    find,
    exposed: () => instance.value!,
    async set(changes: Record<string, unknown>) {
      Object.assign(currentProps, changes)
      await nextTick()
    },
    /** Taps the button with this text or label, or the element that matches a selector. */
    async tap(target: string) {
      const button = [...element.querySelectorAll<HTMLElement>('button')].find(
        (other) => other.textContent?.trim() === target || other.ariaLabel === target || other.getAttribute('aria-label') === target,
      )
      ;(button ?? find(target)).click()
      await nextTick()
    },
    /** Presses the back key. Returns true if the component has handled it. */
    pressBack: () => [...backPress].reverse().some((hook) => hook() === true),
  }
}

/** Dispatches a touch event with the fingers at these places. */
export function touch(element: Element, type: 'touchstart' | 'touchmove' | 'touchend', ...places: [x: number, y: number][]) {
  const fingers = places.map(([x, y]) => ({ clientX: x, clientY: y, pageX: x, pageY: y }))
  const event = new Event(type, { bubbles: true, cancelable: true })
  element.dispatchEvent(Object.assign(event, { touches: fingers, changedTouches: fingers }))
  return event
}
