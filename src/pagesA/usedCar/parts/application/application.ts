/** Data and rules of an application for a used-car store. */
import type { UsedCarStore, UsedCarStoreForm } from '@/api/carStores'
import type { FormRule } from '@/components/form/formCheck'
import { splitPictures } from '@/core/pictures'
import type { Id } from '@/core/request'
import { appSettings } from '@/core/settings'

export interface StoreApplication extends Omit<UsedCarStoreForm, 'businessPic' | 'storeLeasePic'> {
  photos: string[]
  lease: string[]
}

export const newApplication = (id: Id = ''): StoreApplication => ({
  id,
  businessName: '',
  logoPic: appSettings.defaultCarStoreLogo,
  areaName: '',
  street: '',
  longitude: null,
  latitude: null,
  licenseImageId: '',
  idCard: '',
  idCard1: '',
  photos: [],
  lease: [],
})

export function readApplication(store: UsedCarStore): StoreApplication {
  const { id, businessName, areaName, street, longitude, latitude, licenseImageId, idCard, idCard1 } = store
  return {
    ...{ id, businessName, areaName, street, longitude, latitude, licenseImageId, idCard, idCard1 },
    logoPic: store.logoPic || appSettings.defaultCarStoreLogo,
    photos: splitPictures(store.businessPic),
    lease: splitPictures(store.storeLeasePic),
  }
}

export const toStoreForm = ({ photos, lease, ...form }: StoreApplication): UsedCarStoreForm => ({
  ...form,
  businessPic: photos.join(','),
  storeLeasePic: lease.join(','),
})

const MISSING_COORDINATES = '未获取到店铺经纬度信息，请重新选择店铺详细地址'

export const applicationRules: FormRule<StoreApplication>[] = [
  ['licenseImageId', '请上传营业执照'],
  ['idCard', '请上传法人代表身份证人像面'],
  ['idCard1', '请上传法人代表身份证国徽面'],
  ['photos', '请上传门店照片'],
  ['lease', '请上传店铺租赁合同照片'],
  ['businessName', '请输入店铺名称'],
  ['businessName', '店铺名称不得超过30个字符', ({ length }: string) => length <= 30],
  ['areaName', '请输入店铺地址'],
  ['street', '请输入店铺详细地址'],
  ['street', MISSING_COORDINATES, (_: string, { longitude, latitude }: StoreApplication) => !!Number(longitude) && !!Number(latitude)],
]
