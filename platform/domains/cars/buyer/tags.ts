import { ageInYears, type Car } from '../records/cars'

const DAY = 24 * 3600_000

export const isNearlyNew = ({ mileage }: Car, years: number) => years <= 2.5 && Number(mileage) <= 4

/** At most 10,000 km a year, where 15,000 km is usual. */
const isLittleDriven = ({ mileage }: Car, years: number) => Number(mileage) <= Math.min(6, Math.max(years, 1))

/** Selling points: up to three that follow from the car's record, then its equipment. */
export function tagsOf(car: Car, now: number): string[] {
  const years = ageInYears(car, now)
  const tags: [tag: string, holds: boolean][] = [
    ['新上架', now - car.createdAt < 7 * DAY],
    ['准新车', isNearlyNew(car, years)],
    ['一手车源', !car.transfers],
    ['低里程', isLittleDriven(car, years)],
    ['无事故记录', car.accident === '无'],
    ['4S店保养', car.serviceHistory === '4S店'],
  ]
  return [...tags.flatMap(([tag, holds]) => (holds ? [tag] : [])).slice(0, 3), ...car.equipment]
}
