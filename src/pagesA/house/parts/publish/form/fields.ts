/** What the form of a listing consists of: its cards with their rows, and its rules. */
import type { FormRule } from '@/components/form/formCheck'
import type { Option } from '@/components/popup/OptionSheet.vue'
import type { ListingTagGroup } from '@/api/houseListings'
import type { ListingDraft } from '../listingDraft'
import { tickedNames } from '../options'
import type { WheelList } from './choices'

type Control =
  | { as: 'text'; type?: 'text' | 'price' | 'finePrice' | 'number' | 'phone'; unit?: string; maxlength?: number; lines?: number }
  /** A few choices in sight. */
  | { as: 'options'; options: readonly Option<string | number>[]; stacked?: boolean }
  /** The same, where several may hold. */
  | { as: 'ticks'; texts: readonly string[] }
  | { as: 'wheel'; list: WheelList }
  | { as: 'pictures'; max: number; addText?: string }
  /** On a page of their own, from the table of this kind. */
  | { as: 'tags'; kind: number; max?: number }
  | { as: 'facilities'; kind: number }
  /** These have no settings. Some have several fields: `name` is the one that the rules look at. */
  | {
      as:
        | 'salePrice'
        | 'officeType'
        | 'region'
        | 'floors'
        | 'layout'
        | 'buildingNumber'
        | 'viewingTime'
        | 'moveIn'
        | 'payment'
        | 'lease'
        | 'dimensions'
    }

export type ListingRow<Name extends string = string> = Control & {
  name: Name
  /** The part of the draft that holds it, unless the draft itself does. */
  of?: 'storeInfo' | 'officeInfo'
  label: string
  required?: boolean
  note?: string
  placeholder?: string
}

/** `Fields` are those of the draft, with those of its part that the form shows. */
export interface ListingFields<Fields> {
  cards: { title: string; rows: ListingRow<keyof Fields & string>[] }[]
  /** In the order in which faults are told. They judge what the rows show, by the names of the rows. */
  rules: FormRule<Fields>[]
}

/** Of any draft, as the form itself takes them. */
// eslint-disable-next-line @typescript-eslint/no-explicit-any
export type AnyFields = ListingFields<any>

type Part = Record<string, unknown>
export const partOf = (draft: ListingDraft, { of }: Pick<ListingRow, 'of'>) =>
  of ? (draft as unknown as Record<string, Part>)[of]! : (draft as unknown as Part)

export const isAboveZero = (typed: string) => Number(typed) > 0

/** Rules for a typed figure that must be there, and not 0. */
export const aboveZero = <Name extends string>(name: Name, message: string) =>
  [
    [name, message],
    [name, message, isAboveZero],
  ] as const

/** A rule for the floor: nothing lies above the roof. */
export const belowRoof = [
  'floor',
  '所在楼层不能高于总楼层',
  (floor: string, { totalFloor }: { totalFloor?: string }) => !totalFloor || Number(floor) <= Number(totalFloor),
] as const

const hasTicks = (groups: ListingTagGroup[]) => tickedNames(groups).length > 0
/** Rules for what is ticked on a page of its own. */
export const ticked = <Name extends 'houseTipList' | 'houseFacilityList'>(name: Name, message: string) =>
  [
    [name, message],
    [name, message, hasTicks],
  ] as const
