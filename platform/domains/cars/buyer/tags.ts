import { yearsOf, type Car } from '../records/cars'

const DAY = 24 * 3600_000

export const isNearlyNew = ({ mileage }: Car, years: number) => years <= 2.5 && Number(mileage) <= 4

/** A year's usual way is 15,000 km. */
const isLittleDriven = ({ mileage }: Car, years: number) => Number(mileage) <= Math.min(6, Math.max(years, 1))

/** What speaks for a car: it follows from its record, and then comes what it is fitted with. */
export function tagsOf(car: Car, now: number): string[] {
  const years = yearsOf(car, now)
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
