import type { NearbyFilter } from '@/api/localShops'

/** Shops of the life services are only narrowed by their category and by words. */
export const wholeArea = (): Pick<NearbyFilter, 'dis' | 'avg' | 'trans1' | 'trans2' | 'trans3'> => ({
  dis: '5km',
  avg: [],
  trans1: 0,
  trans2: 0,
  trans3: 0,
})
