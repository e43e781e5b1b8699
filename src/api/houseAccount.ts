/** A user of the housing service: login, profile and certifications. */
import { houseRequest, request, type ApiResponse } from '@/core/request'
import type { HouseUser } from '@/core/store/records'
import type { Code } from './values'

export type { HouseUser }

export interface HouseSession {
  access_token: string
  QmUser: HouseUser
}

/** Exchanges the user's own token for a housing token. */
export const loginHouseUser = () => request<ApiResponse<HouseSession>>({ url: '/house/user/login', method: 'POST' })

export const updateHouseUserInfo = (info: Pick<HouseUser, 'username' | 'avatar' | 'phone'>) =>
  houseRequest<ApiResponse>({ url: '/house/user/updateUserInfo', method: 'POST', data: info })

interface BusinessPapers {
  /** The company's name on the licence. */
  licenseCName: string
  licenseLegalName: string
  bankCAccount: string
  certOrg: string
  /** Picture URLs, empty if missing. The server expects exactly this spelling of the keys. */
  licenseLegalIdcardImageFront: string
  licenseLegalIdCardImageBack: string
  licenseImage: string
}

export interface HouseAgencyRegistration extends BusinessPapers {
  type: 1
  certIns: string
  certOffice: string
}

export interface HouseCompanyRegistration extends BusinessPapers {
  type: 2
  /** 1 if the legal representative applies, 2 for anybody else, who needs an authorization. */
  identityType: Code<1 | 2>
  authorization: string
  certQualify: string
  certRecord: string
  certSale: string
  certLand: string
}

export type HouseBusinessRegistration = HouseAgencyRegistration | HouseCompanyRegistration

/** One of the two certificates of an agent. */
export type HouseIntermediaryPapers = { agentPropertyCertificate: string } | { agentQualificationCertificate: string }

export interface HouseCertification<Papers> {
  /** 1 not certified, 2 passed, 3 in review, 4 refused. */
  status?: 1 | 2 | 3 | 4
  /** Why the application was refused. */
  text?: string
  /** The papers sent with the last application, to prefill the next one. */
  papers?: Papers
}

const askStatus = <Papers>(url: string) => houseRequest<ApiResponse<HouseCertification<Papers>>>({ url, method: 'POST', data: {} })

/** Certification of a development company. */
export const getHouseBusinessStatus = () => askStatus<HouseCompanyRegistration>('/house/business/businessStatus')
/** Certification of an agency. */
export const getHouseIntermediaryBusinessStatus = () => askStatus<HouseAgencyRegistration>('/house/business/intermediaryStatus')
/** Certification of a single agent. */
export const getHouseIntermediaryStatus = () => askStatus<HouseIntermediaryPapers>('/house/user/intermediaryStatus')

export const registerHouseBusiness = (registration: HouseBusinessRegistration) =>
  houseRequest<ApiResponse>({ url: '/house/business/register', method: 'POST', data: registration })

export const authenticateHouseIntermediary = (papers: HouseIntermediaryPapers) =>
  houseRequest<ApiResponse>({ url: '/house/user/intermediaryAuthentication', method: 'POST', data: papers })
