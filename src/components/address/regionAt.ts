import { listRegions, type RegionNode } from '@/api/addresses'
import { reverseGeocode } from '@/core/mapService'
import type { Position } from '@/kit/device'

/** The region at a position, in the format of the region picker: province first, down to the district at most. */
export async function findRegionAt(position: Position): Promise<RegionNode[]> {
  const place = await reverseGeocode(position)
  const path: RegionNode[] = []
  for (const wanted of [place?.province, place?.city, place?.district]) {
    const regions = await listRegions(path.at(-1)?.id ?? 0)
    const region = regions.find(({ name }) => name === wanted)
    if (!region) break
    path.push(region)
  }
  return path
}
