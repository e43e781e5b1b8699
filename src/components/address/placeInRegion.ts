import type { RegionNode } from '@/api/addresses'
import { pause } from '@/core/timing'
import type { Position } from '@/kit/device'
import { maskWhile } from '@/kit/feedback'
import { regionText } from './region'
import { findRegionAt } from './regionAt'

/**
 * The text of a place without the region that it begins with, for forms that keep the region apart.
 * A city alone stays, for "杭州市民中心" is no address in 杭州市.
 */
export function withoutRegion(text: string, region: readonly Pick<RegionNode, 'name'>[]): string {
  let rest = text
  let levels = 0
  for (const { name } of region) {
    if (!name || !rest.startsWith(name)) continue
    rest = rest.slice(name.length)
    levels += 1
  }
  const district = region[2]?.name
  const isRegion = levels > 1 || (!!district && text.startsWith(district))
  return isRegion ? rest : text
}

const LONGEST_WAIT = 5000

/**
 * A place from the map for such a form: its address, and its region unless `former`, the text of the form's region,
 * still holds. The region is empty where it could not be found: then the person chooses it.
 */
export async function findPlaceInRegion(
  text: string,
  position: Position,
  former = '',
): Promise<{ address: string; region?: RegionNode[] }> {
  const search = findRegionAt(position).catch(() => [])
  const region = await maskWhile(Promise.race([search, pause(LONGEST_WAIT).then(() => [])]))
  const address = withoutRegion(text, region)
  return region.length && former.startsWith(regionText(region)) ? { address } : { address, region }
}
