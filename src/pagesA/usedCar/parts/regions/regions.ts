import { listRegions, type RegionNode } from '@/api/addresses'
import { askPermission } from '@/components/permission/permissionChecker'
import { nameCity } from '@/core/mapService'
import type { Id } from '@/core/request'
import { getLocation, isLocationServiceOn, openLocationSettings, systemInfo } from '@/kit/device'
import { confirmDialog, toast } from '@/kit/feedback'

const sortKey = ({ sortCode }: RegionNode) => (sortCode || 'ZZZ').toUpperCase()
const compare = (a: string, b: string) => (a < b ? -1 : Number(a > b))

/** The regions below another one, by their letters; those with the same letter as the server has them. */
export const sortedRegions = async (parentId: Id) => (await listRegions(parentId)).sort((a, b) => compare(sortKey(a), sortKey(b)))

/** Beijing, Tianjin, Shanghai, Chongqing, Hong Kong and Macao are cities themselves. */
const cities = [110000, 120000, 310000, 500000, 810000, 820000]
export const hasCities = ({ id }: Pick<RegionNode, 'id'>) => !cities.includes(Number(id))

const SERVICE_IS_OFF = '定位服务未开启,请打开定位服务功能'

async function askForService() {
  if (systemInfo().platform === 'ios') return toast(SERVICE_IS_OFF)
  const isWanted = await confirmDialog({ title: '提示', content: SERVICE_IS_OFF, cancelText: '返回', confirmText: '去开启' })
  if (isWanted && !(await isLocationServiceOn())) await openLocationSettings()
}

/** Province and city where the phone is; undefined where that can't be told. */
export async function findOwnCity() {
  if (!(await isLocationServiceOn())) return void (await askForService())
  if (!(await askPermission('location', { title: '位置', message: '获取您所在的城市位置信息' }))) return undefined
  const place = await getLocation()
    .then(nameCity)
    .catch(() => undefined)
  return place?.province && place.city ? place : undefined
}
