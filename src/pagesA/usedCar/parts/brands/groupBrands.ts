import type { CarBrand } from '@/api/cars'

export interface BrandGroup {
  letter: string
  brands: CarBrand[]
}

/** Groups brands by first letter, in alphabetical order. Brands without one come last. */
export function groupBrands(brands: readonly CarBrand[]): BrandGroup[] {
  const groups = new Map<string, CarBrand[]>()
  for (const brand of brands) {
    const letter = brand.firstLetter || '#'
    groups.set(letter, [...(groups.get(letter) ?? []), brand])
  }
  const sortKey = (letter: string) => (letter === '#' ? '~' : letter)
  return [...groups].map(([letter, list]) => ({ letter, brands: list })).sort((a, b) => (sortKey(a.letter) < sortKey(b.letter) ? -1 : 1))
}
