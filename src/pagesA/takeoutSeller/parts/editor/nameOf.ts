import { ref, watch, type Ref } from 'vue'
import type { Id } from '@/core/request'

/** The name of what goods hold by its id alone. It is asked for whenever the goods come back from another page. */
export function useNameOf<Field extends string>(
  goods: Readonly<Ref<{ [Key in Field]?: Id } | undefined>>,
  field: Field,
  ask: (id: Id) => Promise<string | undefined | false>,
) {
  const name = ref('')
  let named: Id | undefined
  watch(
    goods,
    async (own) => {
      const id = Number(own?.[field]) ? own?.[field] : undefined
      // The former choice's name would stand for the new one while the line is slow.
      if (id !== named) name.value = ''
      named = id
      const found = id && (await ask(id).catch(() => ''))
      if (own === goods.value) name.value = found || ''
    },
    { immediate: true },
  )
  return name
}
