/** Sample data for pages without any records yet. */
import type { HouseProperty } from '@/api/houseListings'
import { toast } from '@/kit/feedback'

export const showSampleToast = () => toast('这是示例内容')

/** Nobody has this number. */
export const samplePhone = '000-60000000'

export const sampleHouse: HouseProperty = {
  id: 0,
  ilk: 'rent',
  title: '示例小区 温馨两居 整租',
  sitePlan: '/static/house/sample_home.png',
  price: 450,
  propertyType: 1,
  propertiesLayout: { room: 2, living: 1, bath: 1, areaSize: 70, orientation: '南' },
}
export const sampleTips = ['步梯', '民水民电', '押一付一']

export const sampleCommunities = Array.from({ length: 20 }, (_, at) => `示例小区${at + 1}`)
