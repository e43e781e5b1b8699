import { watch, type Ref } from 'vue'
import { readJsonText } from '@/core/jsonText'
import { attempt } from '@/kit/attempt'
import { onPageUnload, usePage } from '@/kit/page'

/** Keeps what has been chosen on a page over a reload of the browser. Leaving the page lets go of it. */
export function keepChoices(choices: Record<string, Ref>) {
  const { route, query } = usePage()
  const key = `${route.path} ${JSON.stringify(query)}`
  const kept = readJsonText<Record<string, unknown>>(attempt(() => sessionStorage.getItem(key))) ?? {}
  for (const [name, choice] of Object.entries(choices)) if (name in kept) choice.value = kept[name]

  const write = () => JSON.stringify(Object.fromEntries(Object.entries(choices).map(([name, { value }]) => [name, value])))
  watch(write, (text) => attempt(() => sessionStorage.setItem(key, text)))
  onPageUnload(() => attempt(() => sessionStorage.removeItem(key)))
}
