import type { CarBrand } from '@/api/cars'

export interface BrandGroup {
  letter: string
  brands: CarBrand[]
}

/** By first letter, in the order of the letters; brands without one come last. */
export function groupBrands(brands: readonly CarBrand[]): BrandGroup[] {
  const groups = new Map<string, CarBrand[]>()
  for (const brand of brands) {
    const letter = brand.firstLetter || '#'
    groups.set(letter, [...(groups.get(letter) ?? []), brand])
  }
  const place = (letter: string) => (letter === '#' ? '~' : letter)
  return [...groups].map(([letter, list]) => ({ letter, brands: list })).sort((a, b) => (place(a.letter) < place(b.letter) ? -1 : 1))
}
