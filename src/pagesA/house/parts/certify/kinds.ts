/** The kinds of housing certification, each with its form and back office. */
import {
  getHouseBusinessStatus,
  getHouseIntermediaryBusinessStatus,
  getHouseIntermediaryStatus,
  type HouseCertification,
} from '@/api/houseAccount'

const form = (name: string) => `/pagesA/house/mine/entryCertify/${name}`
const office = (name: string) => `/pagesA/house/mine/business/${name}/index`

export const certificationKinds = [
  {
    /** Identifies the kind in the URL of the result page. */
    type: 1,
    title: '企业认证',
    note: '发布全新楼盘，获取海量买家咨询',
    form: form('company'),
    office: { name: '企业端页面', page: office('company') },
    getCertification: getHouseBusinessStatus,
  },
  {
    type: 2,
    title: '中介机构认证',
    note: '认证公司资质，获取平台精准客源',
    form: form('agency'),
    office: { name: '中介机构端页面', page: office('intermediary') },
    getCertification: getHouseIntermediaryBusinessStatus,
  },
  {
    type: 3,
    title: '中介人员认证',
    note: '认证个人身份，赢得更多客户委托',
    form: form('person'),
    office: { name: '中介人员端页面', page: office('intermediary') },
    getCertification: getHouseIntermediaryStatus,
  },
] as const

export type CertificationKind = (typeof certificationKinds)[number]
type Status = HouseCertification<unknown>['status']

export const certificationStatus = { passed: 2, inReview: 3, refused: 4 } as const

const none = { text: '未认证', color: 'var(--text-light)', background: '#f6f8fa' }
const badges = [
  { status: certificationStatus.passed, text: '认证通过', color: 'var(--success)', background: '#f0f9eb' },
  { status: certificationStatus.inReview, text: '审核中', color: 'var(--warning)', background: '#fffbe6' },
  { status: certificationStatus.refused, text: '审核失败', color: 'var(--alert)', background: '#fff2f0' },
]
export const badgeOf = (status: Status) => badges.find((badge) => badge.status === status) ?? none
