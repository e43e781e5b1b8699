import type { NearbyFilter } from '@/api/localShops'

/** Life-services shops are filtered only by category and keywords. The other filters keep these defaults. */
export const getDefaultFilter = (): Pick<NearbyFilter, 'dis' | 'avg' | 'trans1' | 'trans2' | 'trans3'> => ({
  dis: '5km',
  avg: [],
  trans1: 0,
  trans2: 0,
  trans3: 0,
})
