import type { DiseaseUpdate, MedicineUser, PrescriptionItem } from '@/api/takeoutMedicine'
import { readJsonList } from '@/core/jsonText'
import type { Id } from '@/core/request'

/** How the person who takes a medicine stands to the user. */
export const relations = [
  { value: 1, text: '本人' },
  { value: 2, text: '父母' },
  { value: 3, text: '配偶' },
  { value: 4, text: '其他' },
]

/** A medicine of the order, and the illnesses for which it is taken. */
export interface MedicineRow extends PrescriptionItem {
  tags: string[]
  chosen: string[]
}

export const readRows = (items: readonly PrescriptionItem[] | null): MedicineRow[] =>
  (items ?? []).map((item) => ({ ...item, tags: readJsonList(item.product.indicationTags), chosen: [] }))

export const withToggled = (names: readonly string[], name: string) =>
  names.includes(name) ? names.filter((other) => other !== name) : [...names, name]

/** An illness that is not among the tags of the medicine comes first there, and is chosen. */
export function addIllness(row: MedicineRow, illness: string) {
  if (row.tags.includes(illness)) return
  row.tags.unshift(illness)
  row.chosen.unshift(illness)
}

type Answer = Extract<DiseaseUpdate, { submit: '1' }>['receiverInfo']

export const toAnswer = (personId: Id, rows: readonly MedicineRow[]): Answer => ({
  medicine_person_id: personId,
  disease: rows.map(({ product, chosen }) => ({ prodId: product.id, disease: [...chosen] })),
})

/** Who is meant after the list has come anew: whoever has been added, else the one before, else the first. */
export function choosePerson(before: readonly MedicineUser[] | undefined, now: readonly MedicineUser[], chosen?: Id): Id | undefined {
  const isKnown = ({ id }: MedicineUser) => before?.some((other) => other.id === id)
  const added = before && now.find((person) => !isKnown(person))
  return (added ?? now.find(({ id }) => id === chosen) ?? now[0])?.id
}
