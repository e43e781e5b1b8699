/** What differs between the applications for a takeout shop and for a life-services shop. */
import { listMyLifeStores, submitLifeStoreApplication, updateLifeStore, type LifeStoreRecord } from '@/api/lifeStores'
import { listMyTakeoutStores, submitTakeoutStoreApplication, type StoreRecord, type TakeoutStore } from '@/api/takeoutSeller'
import { regionText } from '@/components/address/region'
import { findLatestStore } from '@/components/ownShops/ownStore'
import { splitPictures } from '@/core/pictures'
import { type ApiResponse, type ApiRows, type Id } from '@/core/request'
import { needMyId } from '@/core/session'
import { shopTypes } from '../serviceTypes'
import { newApplication, type Application } from './application'
import type { applicationDrafts } from './applicationDrafts'

export interface ApplicationSide<Store extends StoreRecord = StoreRecord> {
  formPage: string
  reviewPage: string
  /** Shown below the field for the business licence. */
  licenceNote: string
  kinds: readonly { value: number; text: string }[]
  addressHint: string
  hasBrief: boolean
  needsDistrict: boolean
  submitText: string
  sentText: string
  /** How long `sentText` is shown before the review page opens, in milliseconds. */
  sentTextMs: number
  list: (owner: { userId: Id }) => Promise<ApiRows<Store>>
  /** Turns a submitted application back into the form. */
  toForm: (store: Store) => Application
  /** `refused` is the application that this one replaces, if any. */
  send: (application: Application, userId: Id, refused?: Store) => Promise<ApiResponse>
  /** Where the form is kept while the map is open. */
  draftKey: keyof typeof applicationDrafts
}

/** The fields that both kinds of shop store under the same names as the form. */
function readShared(store: StoreRecord & { licenseImageId?: string }): Application {
  const form = newApplication()
  const kept = Object.keys(form).filter((field) => store[field] != null)
  return { ...form, ...Object.fromEntries(kept.map((field) => [field, store[field]])), licences: splitPictures(store.licenseImageId) }
}

export const takeoutApplication: ApplicationSide<TakeoutStore> = {
  formPage: '/pagesA/takeoutSeller/createStore/personApplyStore',
  reviewPage: '/pagesA/takeoutSeller/createStore/applyStoreStatus',
  licenceNote: '新办理的营业执照，因国家市场监督管理总局信息更新有延迟，建议在办理成功后等待至少1个工作日后再进行认证',
  kinds: [
    { value: 1, text: '普通商家' },
    { value: 2, text: '药房' },
  ],
  addressHint: '请输入真实有效的经营地址',
  hasBrief: false,
  needsDistrict: false,
  submitText: '提交',
  sentText: '提交申请开店成功！请等待审核',
  sentTextMs: 0,
  list: listMyTakeoutStores,
  toForm: (store) => ({
    ...readShared(store),
    certificates: splitPictures(store.foodLicense),
    kind: Number(store.businessType) || '',
    region: store.licenseCAddress ? [{ name: store.licenseCAddress }] : [],
  }),
  send: ({ licences, certificates, kind, region, ...application }, userId) =>
    submitTakeoutStoreApplication({
      ...application,
      businessType: kind,
      licenseCAddress: regionText(region),
      licenseImageId: licences.join(','),
      foodLicense: certificates.join(','),
      licenseBusinessScope: '',
      userId,
    }),
  draftKey: 'takeoutSeller',
}

export const lifeApplication: ApplicationSide<LifeStoreRecord> = {
  formPage: '/pagesA/lifeServicesSeller/createStore/applyStore',
  reviewPage: '/pagesA/lifeServicesSeller/createStore/myApplyStatus',
  licenceNote: '新办理的营业执照，因国家市场监督管理总局信息更新有延迟，建议在办理成功后等待至少14个工作日后再进行认证(可多选)',
  kinds: shopTypes,
  addressHint: '请选择真实有效的经营地址',
  hasBrief: true,
  needsDistrict: true,
  submitText: '申请入驻',
  sentText: '提交申请入驻成功！请等待审核',
  sentTextMs: 1500,
  list: listMyLifeStores,
  toForm: (store) => ({
    ...readShared(store),
    brief: store.brief ?? '',
    certificates: splitPictures(store.cert),
    kind: store.serviceType ?? '',
    region: [
      { name: store.provinceName ?? '', id: store.provinceId },
      { name: store.cityName ?? '', id: store.cityId },
      { name: store.areaName ?? '', id: store.areaId },
      { name: store.street ?? '' },
    ].filter(({ name }) => name),
  }),
  send({ licences, certificates, kind, region, ...application }, userId, refused) {
    const [province, city, area, street] = region
    const sent = {
      brief: '',
      ...refused,
      ...application,
      serviceType: kind,
      provinceName: province?.name ?? '',
      provinceId: province?.id ?? null,
      cityName: city?.name ?? '',
      cityId: city?.id ?? null,
      areaName: area?.name ?? '',
      areaId: area?.id ?? null,
      street: street?.name ?? '',
      licenseImageId: licences.join(','),
      cert: certificates.join(','),
      userId,
    }
    return refused ? updateLifeStore({ ...sent, isAuditing: 1 }) : submitLifeStoreApplication(sent)
  },
  draftKey: 'lifeServicesSeller',
}

/** The user's latest application; null when there is none. */
export async function loadApplication<Store extends StoreRecord>(side: ApplicationSide<Store>): Promise<Store | null> {
  const store = await findLatestStore(side.list, { quiet: true })
  if (store === undefined) throw new Error('The application could not be loaded')
  return store
}

/** What the form needs: the user's id and, after a refusal, the previous application. */
export async function loadApplicant<Store extends StoreRecord>(side: ApplicationSide<Store>, isReapplying: boolean) {
  const refused = isReapplying ? await loadApplication(side) : null
  return { userId: await needMyId(), ...(refused && { refused, start: side.toForm(refused) }) }
}
