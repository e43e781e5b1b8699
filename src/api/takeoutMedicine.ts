/** Prescription data for medicine orders: who takes the medicine, and for which illnesses. */
import { request, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import type { Sku } from './goods'
import { path } from './values'

/** A product that needs prescription data. */
export interface PrescriptionItem {
  basketId: Id
  skuId: Id
  sku: Pick<Sku, 'pic' | 'prodName' | 'skuName'>
  /** `indicationTags` is the JSON text of the illnesses to choose from. */
  product: { id: Id; indicationTags: string }
  /** Whether the product's prescription data is complete. */
  flag: boolean
}

/** `submit` "0" returns the goods that need prescription data, "1" saves the data. */
export type DiseaseUpdate =
  | { orderNumber: string; submit: '0' }
  | {
      orderNumber: string
      submit: '1'
      receiverInfo: { medicine_person_id: Id; disease: { prodId: Id; disease: string[] }[] }
    }

export const updateTakeoutOrderDisease = (update: DiseaseUpdate) =>
  request<ApiResponse<PrescriptionItem[]>>({ url: '/takeout/order/disease/update', method: 'POST', data: update })

/** A person for whom the user buys medicine. The `…Tags` fields hold names, and the `…Text` fields the same names as one text. */
export interface MedicineUser {
  /** Absent for a new person. */
  id?: Id
  name: string
  idCard: string
  phone: string
  /** 1 the user, 2 a parent, 3 the spouse, 4 somebody else. */
  relation: number
  liverFunction: 0 | 1
  cardiovascularFunction: 0 | 1
  renalFunction: 0 | 1
  allergyHistory: 0 | 1
  allergyHistoryTags: string[]
  allergyHistoryText?: string
  geneticFamilyHistory: 0 | 1
  geneticFamilyHistoryTags: string[]
  geneticFamilyHistoryText?: string
  pregnancy: 0 | 1
  pregnancyTags: string[]
  pregnancyText?: string
  otherMedicalHistory: 0 | 1
  otherMedicalHistoryTags: string[]
  otherMedicalHistoryText?: string
  /** The server derives both from the ID number. */
  gender?: string
  age?: string
}

export const listTakeoutMedicineUsers = (pageNum = 1, pageSize = 99999) =>
  request<ApiRows<MedicineUser>>({ url: path`/takeout/medicine/list/${pageNum}/${pageSize}`, method: 'POST', data: {} })

export const addTakeoutMedicineUser = (person: MedicineUser) =>
  request<ApiResponse>({ url: '/takeout/medicine/person/add', method: 'POST', data: person })

export const updateTakeoutMedicineUser = (person: MedicineUser) =>
  request<ApiResponse>({ url: '/takeout/medicine/person/update', method: 'POST', data: person })

export const delTakeoutMedicineUser = (person: { id: Id }) =>
  request<ApiResponse>({ url: '/takeout/medicine/person/delete', method: 'POST', data: person })

export const searchTakeoutDiseases = (search: { disease: string }) =>
  request<ApiResponse<{ id: Id; disease: string }[]>>({ url: '/takeout/disease', method: 'POST', data: search })
