import { listRegions, type RegionNode } from '@/api/addresses'
import { askPermission } from '@/components/permission/permissionChecker'
import { findCity } from '@/core/mapService'
import type { Id } from '@/core/request'
import { getLocation, isLocationServiceOn, openLocationSettings, systemInfo } from '@/kit/device'
import { confirmDialog, toast } from '@/kit/feedback'

const sortKey = ({ sortCode }: RegionNode) => (sortCode || 'ZZZ').toUpperCase()
const compare = (a: string, b: string) => (a < b ? -1 : Number(a > b))

/** The regions within a parent region, sorted by letter. Regions with the same letter keep the server's order. */
export const listSortedRegions = async (parentId: Id) => (await listRegions(parentId)).sort((a, b) => compare(sortKey(a), sortKey(b)))

/** Beijing, Tianjin, Shanghai, Chongqing, Hong Kong and Macao have no cities below them. */
const regionsWithoutCities = [110000, 120000, 310000, 500000, 810000, 820000]
export const hasCities = ({ id }: Pick<RegionNode, 'id'>) => !regionsWithoutCities.includes(Number(id))

const LOCATION_IS_OFF = '定位服务未开启,请打开定位服务功能'

async function offerLocationSettings() {
  if (systemInfo().platform === 'ios') return toast(LOCATION_IS_OFF)
  const isConfirmed = await confirmDialog({ title: '提示', content: LOCATION_IS_OFF, cancelText: '返回', confirmText: '去开启' })
  if (isConfirmed && !(await isLocationServiceOn())) await openLocationSettings()
}

/** Province and city of the phone's location, or undefined if they cannot be determined. */
export async function locateCity() {
  if (!(await isLocationServiceOn())) return void (await offerLocationSettings())
  if (!(await askPermission('location', { title: '位置', message: '获取您所在的城市位置信息' }))) return undefined
  const place = await getLocation()
    .then(findCity)
    .catch(() => undefined)
  return place?.province && place.city ? place : undefined
}
