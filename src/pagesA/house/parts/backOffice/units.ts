/** The homes in a tower that a company sells. */
import type { Amount } from '@/api/values'

export interface CompanyUnitRow {
  id: number
  floor?: Amount
  houseNumber?: Amount
  room?: Amount
  living?: Amount
  bath?: Amount
  /** Square metres. */
  area?: Amount
  /** Yuan per square metre. */
  price?: Amount
}

const floors = [1, 1, 2, 3, 5, 8]
export const sampleUnits = (): CompanyUnitRow[] =>
  floors.map((floor, at) => ({
    id: at + 1,
    floor,
    houseNumber: floor * 100 + (at === 1 ? 2 : 1),
    room: 3,
    living: 2,
    bath: at % 2 ? 1 : 2,
    area: at % 2 ? '108' : '130',
    price: 52700 + floor * 100,
  }))
