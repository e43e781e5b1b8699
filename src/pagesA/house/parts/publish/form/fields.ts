/** Describes a listing form: its cards with their rows, and its rules. */
import type { FormRule } from '@/components/form/formCheck'
import type { Option } from '@/components/popup/OptionSheet.vue'
import type { ListingTagGroup } from '@/api/houseListings'
import type { ListingDraft } from '../listingDraft'
import { tickedNames } from '../options'
import type { WheelList } from './choices'

type Control =
  | { as: 'text'; type?: 'text' | 'price' | 'finePrice' | 'number' | 'phone'; unit?: string; maxlength?: number; lines?: number }
  /** A few visible options, of which one can be chosen. */
  | { as: 'options'; options: readonly Option<string | number>[]; stacked?: boolean }
  /** A few visible options, of which several can be chosen. */
  | { as: 'ticks'; texts: readonly string[] }
  | { as: 'wheel'; list: WheelList }
  | { as: 'pictures'; max: number; addText?: string }
  /** Chosen on a separate page. `kind` is the key in `houseTipTable` or `houseFacilityTable`. */
  | { as: 'tags'; kind: number; max?: number }
  | { as: 'facilities'; kind: number }
  /** Rows without settings. Some fill several fields; `name` is the one that the rules check. */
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
  /** The part of the draft that holds the field; left out for the draft itself. */
  of?: 'storeInfo' | 'officeInfo'
  label: string
  required?: boolean
  note?: string
  placeholder?: string
}

/** `Fields` are the fields of the draft, together with those of the parts that the form uses. */
export interface ListingFields<Fields> {
  cards: { title: string; rows: ListingRow<keyof Fields & string>[] }[]
  /** Checked in this order. Each rule refers to a value by the name of its row. */
  rules: FormRule<Fields>[]
}

/** The fields of any draft, as the form component takes them. */
// eslint-disable-next-line @typescript-eslint/no-explicit-any
export type AnyFields = ListingFields<any>

type Part = Record<string, unknown>
export const partOf = (draft: ListingDraft, { of }: Pick<ListingRow, 'of'>) =>
  of ? (draft as unknown as Record<string, Part>)[of]! : (draft as unknown as Part)

export const isAboveZero = (typed: string) => Number(typed) > 0

/** Rules for a number that is required and must be above 0. */
export const aboveZero = <Name extends string>(name: Name, message: string) =>
  [
    [name, message],
    [name, message, isAboveZero],
  ] as const

/** The floor must not be higher than the number of floors. */
export const floorRule = [
  'floor',
  '所在楼层不能高于总楼层',
  (floor: string, { totalFloor }: { totalFloor?: string }) => !totalFloor || Number(floor) <= Number(totalFloor),
] as const

const hasTicks = (groups: ListingTagGroup[]) => tickedNames(groups).length > 0
/** Rules that require at least one tag or facility. */
export const atLeastOne = <Name extends 'houseTipList' | 'houseFacilityList'>(name: Name, message: string) =>
  [
    [name, message],
    [name, message, hasTicks],
  ] as const
