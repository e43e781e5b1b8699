import type { HouseBusinessRegistration, HouseIntermediaryPapers, HouseUser } from '@/api/houseAccount'
import type { HousePublisher } from '@/api/houseListings'
import type { Platform } from '../../../platform'
import { table } from '../../../records'
import { demoUser, users, type User } from '../../people/records'
import { agents, developer } from './demoListings'
import { housePictures } from './pictures'

interface Profile extends Required<HouseUser> {
  /** The user's id. */
  id: number
}

/** Housing profiles, of users who have edited theirs. */
export const profiles = table<Profile>('houseProfiles')

/** A property developer, an agency, or an individual agent. */
export type CertificationKind = 'company' | 'agency' | 'agent'

interface Certification {
  id: number
  userId: number
  kind: CertificationKind
  /** 2 passed, 3 in review, 4 refused. */
  status: 2 | 3 | 4
  text: string
  papers: HouseBusinessRegistration | HouseIntermediaryPapers
}

const [paper = ''] = housePictures.papers
const registrationPapers = {
  licenseLegalName: '林夏',
  bankCAccount: '6225880100001234',
  certOrg: '91330106MA2B0XYZ1K',
  licenseLegalIdcardImageFront: '/static/house/mine_certify_photo01.png',
  licenseLegalIdCardImageBack: '/static/house/mine_certify_photo02.png',
  licenseImage: '/static/house/mine_certify_photo04.png',
}
const agency = (licenseCName: string): HouseBusinessRegistration => ({
  type: 1,
  licenseCName,
  ...registrationPapers,
  certIns: paper,
  certOffice: paper,
})
const company = (licenseCName: string): HouseBusinessRegistration => ({
  type: 2,
  licenseCName,
  ...registrationPapers,
  identityType: 1,
  authorization: '',
  certQualify: '',
  certRecord: '',
  certSale: '',
  certLand: '',
})

const passed = { status: 2 as const, text: '' }

export const certifications = table<Certification>('houseCertifications', () => [
  { userId: demoUser.seller, kind: 'agency', ...passed, papers: agency('林夏房产经纪') },
  {
    userId: demoUser.seller,
    kind: 'company',
    status: 4,
    text: '营业执照缺章&法人身份证不清晰，请重新上传',
    papers: company('林夏置业有限公司'),
  },
  {
    userId: demoUser.seller,
    kind: 'agent',
    status: 3,
    text: '',
    papers: { agentPropertyCertificate: '/static/house/mine_certify_photo10.png' },
  },
  ...agents.map((userId, at) => ({
    userId,
    kind: 'agency' as const,
    ...passed,
    papers: agency(['安居里房产', '青禾置业', '云栖不动产'][at] ?? '安居里房产'),
  })),
  { userId: developer, kind: 'company', ...passed, papers: company('澜庭置业有限公司') },
])

/** The user's first approved certification, under which they publish as a business. */
export const certificationOf = (db: Platform['db'], userId: number) => db(certifications).find({ userId, status: 2 })

export const companyName = ({ papers }: Certification) => ('licenseCName' in papers ? papers.licenseCName : '')

export const toHouseUser = (db: Platform['db'], { id, nickName, avatar, phone }: User): Required<HouseUser> =>
  // Made-up people get phone numbers that don't exist.
  db(profiles).get(id) ?? { id, username: nickName, avatar, phone: phone || `000-6${String(id).padStart(6, '0')}` }

const roles = { company: { role: 3, tag: '开发企业' }, agency: { role: 2, tag: '中介机构' }, agent: { role: 2, tag: '中介人员' } } as const

/** A user as shown on their listings. The certification shows only on those published as a business. */
export function publisherOf(db: Platform['db'], userId: number, isBusiness = true): HousePublisher {
  const certification = isBusiness ? certificationOf(db, userId) : undefined
  const { role, tag } = certification ? roles[certification.kind] : { role: 1 as const, tag: '' }
  const roleTag = certification ? companyName(certification) || tag : ''
  return { ...toHouseUser(db, db(users).need(userId, '发布人不存在')), role, roleTag, creditScore: 72 + ((userId * 7) % 27) }
}
