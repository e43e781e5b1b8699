import type { DiseaseUpdate, MedicineUser, PrescriptionItem } from '@/api/takeoutMedicine'
import { readJsonList } from '@/core/jsonText'
import type { Id } from '@/core/request'

/** How the person who takes a medicine is related to the user. */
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

export const toMedicineRows = (items: readonly PrescriptionItem[] | null): MedicineRow[] =>
  (items ?? []).map((item) => ({ ...item, tags: readJsonList(item.product.indicationTags), chosen: [] }))

export const withToggled = (names: readonly string[], name: string) =>
  names.includes(name) ? names.filter((other) => other !== name) : [...names, name]

/** Adds an illness at the front of the medicine's tags and selects it, unless it is already among them. */
export function addIllness(row: MedicineRow, illness: string) {
  if (row.tags.includes(illness)) return
  row.tags.unshift(illness)
  row.chosen.unshift(illness)
}

type ReceiverInfo = Extract<DiseaseUpdate, { submit: '1' }>['receiverInfo']

export const toReceiverInfo = (personId: Id, rows: readonly MedicineRow[]): ReceiverInfo => ({
  medicine_person_id: personId,
  disease: rows.map(({ product, chosen }) => ({ prodId: product.id, disease: [...chosen] })),
})

/** Who is selected after the list has reloaded: a newly added person, or else the previous choice, or else the first person. */
export function choosePerson(before: readonly MedicineUser[] | undefined, now: readonly MedicineUser[], chosen?: Id): Id | undefined {
  const isKnown = ({ id }: MedicineUser) => before?.some((other) => other.id === id)
  const added = before && now.find((person) => !isKnown(person))
  return (added ?? now.find(({ id }) => id === chosen) ?? now[0])?.id
}
