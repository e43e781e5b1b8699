import type { RegionNode } from '@/api/addresses'
import { pause } from '@/core/timing'
import type { Position } from '@/kit/device'
import { maskWhile } from '@/kit/feedback'
import { regionText } from './region'
import { findRegionAt } from './regionAt'

/**
 * Removes the region from the start of a place's text, for forms that store the region separately. A lone city name stays:
 * "杭州市民中心" is not an address in 杭州市.
 */
export function stripRegion(text: string, region: readonly Pick<RegionNode, 'name'>[]): string {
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

const REGION_TIMEOUT = 5000

/**
 * Splits a place picked on the map into address and region for such a form. `region` is omitted when `currentRegion`, the text
 * that the form has for its region, still matches. It is empty when the region could not be determined: the user then has to
 * choose it.
 */
export async function splitPickedPlace(
  text: string,
  position: Position,
  currentRegion = '',
): Promise<{ address: string; region?: RegionNode[] }> {
  const search = findRegionAt(position).catch(() => [])
  const region = await maskWhile(Promise.race([search, pause(REGION_TIMEOUT).then(() => [])]))
  const address = stripRegion(text, region)
  return region.length && currentRegion.startsWith(regionText(region)) ? { address } : { address, region }
}
