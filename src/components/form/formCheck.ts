/** Checks a form against a list of rules, in order. Shows the first error and scrolls to its field. */
import {
  computed,
  inject,
  onBeforeUnmount,
  provide,
  shallowRef,
  toValue,
  watch,
  type InjectionKey,
  type MaybeRefOrGetter,
  type ShallowRef,
} from 'vue'
import { toast } from '@/kit/feedback'
import { focusElement } from '@/kit/focus'

/**
 * `['phone', '请输入手机号']` requires a value; `['phone', '手机号格式不正确', isMobileNumber]` checks the value, if there is one. An optional
 * field only has rules of the second kind.
 */
export type FormRule<Form> = {
  [Field in keyof Form & string]:
    | readonly [field: Field, message: string]
    | readonly [field: Field, message: string, isRight: (value: NonNullable<Form[Field]>, form: Form) => boolean]
}[keyof Form & string]

export interface FormError {
  field: string
  message: string
  /** Found while the user was still filling in the form, so the page does not scroll to it. */
  isEarly?: boolean
  /** Shown as a toast. Otherwise, the message is shown at the field. */
  isToasted?: boolean
}

const isEmpty = (value: unknown) =>
  Array.isArray(value) ? !value.length : value === '' || value === undefined || value === null || value === false

const isViolated =
  <Form extends object>(form: Form) =>
  ([field, , isRight]: FormRule<Form>) => {
    const value = form[field]
    return isRight ? !isEmpty(value) && !isRight(value as NonNullable<typeof value>, form) : isEmpty(value)
  }

export function findError<Form extends object>(form: Form, rules: readonly FormRule<Form>[]): FormError | undefined {
  const rule = rules.find(isViolated(form))
  return rule && { field: rule[0], message: rule[1] }
}

interface CheckedForm {
  /** Only the first error, unless all are shown at their fields. */
  errors: Readonly<ShallowRef<readonly FormError[]>>
  /** One function for each row with uploads. While one returns false, files are still missing and the form is not sent. */
  uploadChecks: Set<() => boolean>
  /** Checks a field that has been filled in, if the form shows errors early. */
  checkField: (field: string) => void
}
const checkedForm: InjectionKey<CheckedForm> = Symbol('checked form')

/**
 * Use `const check = useFormCheck(form, rules)`, and `if (!check()) return` in the handler. The rows below this component show
 * the error of the field in their `name`.
 * - `atField` shows all messages at their fields, instead of the first one as a toast.
 * - `toasted` names fields whose errors are still shown as a toast, one by one and before the others.
 * - `early` shows a error as soon as its field has been filled in.
 */
export function useFormCheck<Form extends object>(
  form: MaybeRefOrGetter<Form>,
  rules: MaybeRefOrGetter<readonly FormRule<Form>[]>,
  { atField = false, toasted = [], early = atField }: { atField?: boolean; toasted?: readonly (keyof Form)[]; early?: boolean } = {},
): () => boolean {
  const errors = shallowRef<readonly FormError[]>([])
  const uploadChecks = new Set<() => boolean>()
  function checkField(name: string) {
    if (!early) return
    const values = toValue(form)
    const rule = toValue(rules).find((one) => one[0] === name && isViolated(values)(one))
    errors.value = [
      ...errors.value.filter(({ field }) => field !== name),
      ...(rule ? [{ field: name, message: rule[1], isEarly: true }] : []),
    ]
  }
  provide(checkedForm, { errors, uploadChecks, checkField })
  // A error disappears as soon as the value of its field changes.
  watch(
    () => ({ shown: errors.value, values: errors.value.map(({ field }) => toValue(form)[field as keyof Form]) }),
    ({ shown, values }, former) => {
      if (shown === former.shown) errors.value = shown.filter((_, at) => values[at] === former.values[at])
    },
  )
  return () => {
    if (![...uploadChecks].every((check) => check())) return false
    const [values, all] = [toValue(form), toValue(rules)]
    const first = findError(values, all)
    if (first && (!atField || toasted.includes(first.field as keyof Form))) {
      toast(first.message)
      errors.value = [{ ...first, isToasted: true }]
    } else errors.value = all.filter(isViolated(values)).map(([field, message]) => ({ field, message }))
    return !first
  }
}

/** For a form row: the error of its field. Marks the field, and scrolls to the row if it has the first error. */
export function useFieldError(name: () => string | undefined, row: Readonly<ShallowRef<HTMLElement | null>>) {
  const form = inject(checkedForm, undefined)
  const error = computed(() => form?.errors.value.find(({ field }) => field === name()))
  const isFirst = () => error.value === form?.errors.value[0]
  watch(
    error,
    (found) => {
      if (!row.value) return
      const field = row.value.querySelector('input, textarea, [role=radiogroup]') ?? row.value
      field.setAttribute('aria-invalid', String(!!found))
      if (!found || found.isEarly || !isFirst()) return
      row.value.scrollIntoView({ block: 'center', behavior: 'smooth' })
      // Focus the row, not the field: the keyboard would cover the toast.
      focusElement(row.value)
    },
    { flush: 'post' },
  )
  return {
    isInvalid: computed(() => !!error.value),
    message: computed(() => (error.value?.isToasted ? undefined : error.value?.message)),
    checkField: () => form?.checkField(name() ?? ''),
  }
}

/**
 * For a row with uploads: the form is not sent until `checkUploads()` returns true. `checkUploads` tells the user what is
 * missing.
 */
export function addUploadCheck(checkUploads: () => boolean) {
  const uploadChecks = inject(checkedForm, undefined)?.uploadChecks
  uploadChecks?.add(checkUploads)
  onBeforeUnmount(() => uploadChecks?.delete(checkUploads))
}

/** A mobile number as the forms of stores and accounts accept it: 11 digits, not beginning with 10, 11, 12 or 16. */
export const isMobileNumber = (text: string) => /^1[345789]\d{9}$/.test(text)
/** An identity card's number, old or new. */
export const isIdNumber = (text: string) => /^(\d{15}|\d{17}[\dXx])$/.test(text)
