import { readonly, ref, type Ref } from 'vue'

/**
 * Prevents double submits: `const [submit, isSubmitting] = useBusy(async () => …)`. While one call is running, further calls do
 * nothing and resolve with undefined.
 */
export function useBusy<Args extends unknown[], Result>(
  action: (...args: Args) => Promise<Result>,
): [run: (...args: Args) => Promise<Result | undefined>, isBusy: Readonly<Ref<boolean>>] {
  const isBusy = ref(false)
  const run = async (...args: Args) => {
    if (isBusy.value) return undefined
    isBusy.value = true
    try {
      return await action(...args)
    } finally {
      isBusy.value = false
    }
  }
  return [run, readonly(isBusy)]
}
