/**
 * Loads every page except the home tab. The build adds the list of files that each one needs, which makes this table large enough
 * for a file of its own.
 */
import type { Component } from 'vue'

type Loader = () => Promise<{ default: Component }>

/** Components in `parts` are not pages. */
const files = import.meta.glob(['../pages/**/*.vue', '../pagesA/**/*.vue', '!../**/parts/**', '!../pages/index/index.vue']) as Record<
  string,
  Loader
>

export async function loadPageFile(path: string): Promise<Component> {
  return (await files[`../${path}.vue`]!()).default
}

/** By page, the pages that users often open from there. */
const nextPages: Record<string, readonly string[]> = {
  'pages/index/index': [
    'pages/commodity/index',
    'pages/searchPage/index',
    'pages/productList/index',
    'pages/mine/index',
    'pagesA/orderCheck/index',
  ],
  'pages/mine/index': ['pagesA/orderList/index'],
  'pagesA/orderList/index': ['pagesA/orderDetail/index'],
  'pagesA/takeout/index': ['pagesA/takeout/store/index'],
  'pagesA/lifeServices/index': ['pagesA/lifeServices/store/index', 'pagesA/lifeServices/dish/index'],
  'pagesA/warehouse/index': ['pagesA/warehouse/classify'],
  'pagesA/usedCar/index': ['pagesA/usedCar/carDetail', 'pagesA/usedCar/searchResult'],
  'pagesA/house/index': ['pagesA/house/categoryPage/rent/index', 'pagesA/house/categoryPage/rent/detail'],
}

/** Fetches the pages that users often open next, so that they open at once. */
export function preloadNextPages(path: string) {
  for (const next of nextPages[path] ?? []) files[`../${next}.vue`]!().catch(() => {}) // The page tries again when it opens.
}
