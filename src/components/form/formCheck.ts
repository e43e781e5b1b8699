/** Checks a form by its list of rules, in order. The first fault is told, and its field comes into sight. */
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
import { focusPlace } from '@/kit/focus'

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
  /** Found while the person was still filling in the form: the page stays where it is. */
  isEarly?: boolean
  /** A toast has told it; otherwise its message stands at the field. */
  isToasted?: boolean
}

const isEmpty = (value: unknown) =>
  Array.isArray(value) ? !value.length : value === '' || value === undefined || value === null || value === false

const isBroken =
  <Form extends object>(form: Form) =>
  ([field, , isRight]: FormRule<Form>) => {
    const value = form[field]
    return isRight ? !isEmpty(value) && !isRight(value as NonNullable<typeof value>, form) : isEmpty(value)
  }

export function findFault<Form extends object>(form: Form, rules: readonly FormRule<Form>[]): FormFault | undefined {
  const rule = rules.find(isBroken(form))
  return rule && { field: rule[0], message: rule[1] }
}

interface CheckedForm {
  /** The first one alone, unless all are told at their fields. */
  faults: Readonly<ShallowRef<readonly FormFault[]>>
  /** Rows with uploads have a say: what is still on its way would be missing. */
  uploads: Set<() => boolean>
  /** Judges a field that has been filled in, where the form tells faults early. */
  judge: (field: string) => void
}
const checkedForm: InjectionKey<CheckedForm> = Symbol('checked form')

/**
 * `const check = useFormCheck(form, rules)`, and in the handler `if (!check()) return`. The rows below this component
 * show the fault of the field that their `name` says. With `atField` every message stands there, in place of a toast.
 * Only those of the fields in `toasted` still come one by one, before the others. With `early` a field that has been
 * filled in wrongly says so at once; the check still tells the first fault alone.
 */
export function useFormCheck<Form extends object>(
  form: MaybeRefOrGetter<Form>,
  rules: MaybeRefOrGetter<readonly FormRule<Form>[]>,
  { atField = false, toasted = [], early = atField }: { atField?: boolean; toasted?: readonly (keyof Form)[]; early?: boolean } = {},
): () => boolean {
  const faults = shallowRef<readonly FormFault[]>([])
  const uploads = new Set<() => boolean>()
  function judge(name: string) {
    if (!early) return
    const values = toValue(form)
    const rule = toValue(rules).find((one) => one[0] === name && isBroken(values)(one))
    faults.value = [
      ...faults.value.filter(({ field }) => field !== name),
      ...(rule ? [{ field: name, message: rule[1], isEarly: true }] : []),
    ]
  }
  provide(checkedForm, { faults, uploads, judge })
  // Whoever corrects a field sees that it is heard.
  watch(
    () => ({ told: faults.value, values: faults.value.map(({ field }) => toValue(form)[field as keyof Form]) }),
    ({ told, values }, former) => {
      if (told === former.told) faults.value = told.filter((_, at) => values[at] === former.values[at])
    },
  )
  return () => {
    if (![...uploads].every((hasArrived) => hasArrived())) return false
    const [values, all] = [toValue(form), toValue(rules)]
    const first = findFault(values, all)
    if (first && (!atField || toasted.includes(first.field as keyof Form))) {
      toast(first.message)
      faults.value = [{ ...first, isToasted: true }]
    } else faults.value = all.filter(isBroken(values)).map(([field, message]) => ({ field, message }))
    return !first
  }
}

/** For the row of a field: its fault, which marks the field and takes the person to the row. */
export function useFieldFault(name: () => string | undefined, row: Readonly<ShallowRef<HTMLElement | null>>) {
  const form = inject(checkedForm, undefined)
  const fault = computed(() => form?.faults.value.find(({ field }) => field === name()))
  const isFirst = () => fault.value === form?.faults.value[0]
  watch(
    fault,
    (found) => {
      if (!row.value) return
      const field = row.value.querySelector('input, textarea, [role=radiogroup]') ?? row.value
      field.setAttribute('aria-invalid', String(!!found))
      if (!found || found.isEarly || !isFirst()) return
      row.value.scrollIntoView({ block: 'center', behavior: 'smooth' })
      // Not the field itself: the keyboard would cover the toast.
      focusPlace(row.value)
    },
    { flush: 'post' },
  )
  return {
    isWrong: computed(() => !!fault.value),
    message: computed(() => (fault.value?.isToasted ? undefined : fault.value?.message)),
    judge: () => form?.judge(name() ?? ''),
  }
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
