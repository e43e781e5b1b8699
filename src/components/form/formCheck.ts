/** Checks a form by its list of rules, in order. The first fault is told, and its field comes into sight. */
import { computed, inject, onBeforeUnmount, provide, shallowRef, toValue, watch, type InjectionKey, type MaybeRefOrGetter, type ShallowRef } from 'vue'
import { toast } from '@/kit/feedback'

/**
 * `['phone', '请输入手机号']` asks for a value; `['phone', '手机号格式不正确', isMobileNumber]` tests the one that is
 * there. A field that may stay empty has rules of the second kind alone.
 */
export type FormRule<Form> = {
  [Field in keyof Form & string]:
    | readonly [field: Field, message: string]
    | readonly [field: Field, message: string, isRight: (value: NonNullable<Form[Field]>, form: Form) => boolean]
}[keyof Form & string]

export interface FormFault {
  field: string
  message: string
}

const isEmpty = (value: unknown) =>
  Array.isArray(value) ? !value.length : value === '' || value === undefined || value === null || value === false

export function findFault<Form extends object>(form: Form, rules: readonly FormRule<Form>[]): FormFault | undefined {
  for (const [field, message, isRight] of rules) {
    const value = form[field]
    if (isRight ? !isEmpty(value) && !isRight(value as NonNullable<typeof value>, form) : isEmpty(value)) return { field, message }
  }
  return undefined
}

interface CheckedForm {
  fault: Readonly<ShallowRef<FormFault | undefined>>
  /** Whether the message stands at the field; otherwise a toast has told it. */
  isToldThere: boolean
  /** Rows with uploads have a say: what is still on its way would be missing. */
  uploads: Set<() => boolean>
}
const checkedForm: InjectionKey<CheckedForm> = Symbol('checked form')

/**
 * `const check = useFormCheck(form, rules)`, and in the handler `if (!check()) return`. The rows below this component
 * show the fault of the field that their `name` says. With `atField` the message stands there, in place of a toast.
 */
export function useFormCheck<Form extends object>(
  form: MaybeRefOrGetter<Form>,
  rules: MaybeRefOrGetter<readonly FormRule<Form>[]>,
  { atField = false } = {},
): () => boolean {
  const fault = shallowRef<FormFault>()
  const uploads = new Set<() => boolean>()
  provide(checkedForm, { fault, isToldThere: atField, uploads })
  // Whoever corrects the field sees that it is heard.
  watch(
    () => [fault.value, fault.value && toValue(form)[fault.value.field as keyof Form]],
    ([present], [former]) => {
      if (present === former) fault.value = undefined
    },
  )
  return () => {
    if (![...uploads].every((hasArrived) => hasArrived())) return false
    fault.value = findFault(toValue(form), toValue(rules))
    if (fault.value && !atField) toast(fault.value.message)
    return !fault.value
  }
}

/** For the row of a field: its fault, which also brings the row into sight. */
export function useFieldFault(name: () => string | undefined, row: Readonly<ShallowRef<HTMLElement | null>>) {
  const form = inject(checkedForm, undefined)
  const fault = computed(() => (name() && form?.fault.value?.field === name() ? form?.fault.value : undefined))
  watch(fault, (found) => found && row.value?.scrollIntoView({ block: 'center', behavior: 'smooth' }), { flush: 'post' })
  return { isWrong: computed(() => !!fault.value), message: computed(() => (form?.isToldThere ? fault.value?.message : undefined)) }
}

/** For a row with uploads: the form is not sent before `hasArrived()`, which tells the person why not. */
export function holdFormFor(hasArrived: () => boolean) {
  const uploads = inject(checkedForm, undefined)?.uploads
  uploads?.add(hasArrived)
  onBeforeUnmount(() => uploads?.delete(hasArrived))
}

/** 11 digits of a mobile number as the forms of stores and accounts take it: none begins with 10, 11, 12 or 16. */
export const isMobileNumber = (text: string) => /^1[345789]\d{9}$/.test(text)
/** An identity card's number, old or new. */
export const isIdNumber = (text: string) => /^(\d{15}|\d{17}[\dXx])$/.test(text)
