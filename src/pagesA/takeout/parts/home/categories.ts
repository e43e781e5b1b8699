import type { TakeoutCategory } from '@/api/takeout'
import { nav } from '@/kit/nav'

export const toEntries = (categories: readonly TakeoutCategory[]) =>
  categories.map(({ id, categoryName, image }) => ({ id, name: categoryName, image }))

const pages: Record<string, string> = { 1: 'index', 2: 'index', 3: 'index3', 4: 'index2', 5: 'index3' }

/** Categories that have no page do nothing. */
export function openCategory({ categoryId, categoryName }: TakeoutCategory) {
  const page = Object.hasOwn(pages, categoryId) && pages[categoryId]
  if (page) nav.push(`/pagesA/takeout/KingKongPage/${page}`, { categoryId, name: categoryName })
}
