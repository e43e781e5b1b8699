import type { HouseBusinessRegistration, HouseCertification, HouseIntermediaryPapers } from '@/api/houseAccount'
import type { Platform } from '../../platform'
import { ok, refuse } from '../../replies'
import type { Call } from '../../routes'
import { certifications, type CertificationKind } from './records/people'

/** How long the simulated review takes. It refuses company names that contain "拒绝". */
const REVIEW_DELAY = 6_000
const REASON = '名称与证件信息不一致，请核对后重新提交'

const businessTexts = ['licenseCName', 'licenseLegalName', 'bankCAccount', 'certOrg']
const businessPapers = ['licenseLegalIdcardImageFront', 'licenseLegalIdCardImageBack', 'licenseImage']
/** The fields of each application; `others` are optional. */
const forms = {
  agency: { needed: [...businessTexts, ...businessPapers, 'certIns', 'certOffice'], others: [] },
  company: {
    needed: [...businessTexts, ...businessPapers],
    others: ['authorization', 'certQualify', 'certRecord', 'certSale', 'certLand'],
  },
} as const

/** Certification of companies, agencies and agents. */
export function serveHouseCertification({ api, db, schedule }: Platform) {
  function submit(userId: number, kind: CertificationKind, papers: HouseBusinessRegistration | HouseIntermediaryPapers) {
    const earlier = db(certifications).find({ userId, kind })
    if (earlier?.status === 2) throw refuse('您已通过认证')
    if (earlier?.status === 3) throw refuse('认证正在审核中，请耐心等待')
    if (earlier) db(certifications).remove(earlier.id)
    const certification = db(certifications).add({ userId, kind, status: 3, text: '', papers })
    schedule.after(REVIEW_DELAY, () => {
      const isRefused = 'licenseCName' in papers && papers.licenseCName.includes('拒绝')
      Object.assign(certification, isRefused ? { status: 4, text: REASON } : { status: 2 })
    })
    return ok(null, '提交成功')
  }

  const statusAddresses: Record<string, CertificationKind> = {
    'business/businessStatus': 'company',
    'business/intermediaryStatus': 'agency',
    'user/intermediaryStatus': 'agent',
  }
  for (const [address, kind] of Object.entries(statusAddresses))
    api.post(`/house/${address}`, 'house', ({ user }) => {
      const { status, text, papers } = db(certifications).find({ userId: user.id, kind }) ?? { status: 1 as const, text: '' }
      return ok<HouseCertification<unknown>>({ status, text, papers })
    })

  api.post('/house/business/register', 'house', ({ user, text, number }: Call<'house'>) => {
    const isAgency = number('type') === 1
    if (!isAgency && number('type') !== 2) throw refuse('认证类型不正确')
    const { needed, others } = forms[isAgency ? 'agency' : 'company']
    const isForeign = number('identityType') === 2
    if (needed.some((name) => !text(name)) || (!isAgency && isForeign && !text('authorization'))) throw refuse('请填写完整的认证信息')
    const papers = {
      type: isAgency ? 1 : 2,
      ...Object.fromEntries([...needed, ...others].map((name) => [name, text(name)])),
      ...(!isAgency && { identityType: isForeign ? 2 : 1 }),
    } as unknown as HouseBusinessRegistration
    return submit(user.id, isAgency ? 'agency' : 'company', papers)
  })

  api.post('/house/user/intermediaryAuthentication', 'house', ({ user, text }) => {
    const [agentPropertyCertificate, agentQualificationCertificate] = [
      text('agentPropertyCertificate'),
      text('agentQualificationCertificate'),
    ]
    if (!agentPropertyCertificate && !agentQualificationCertificate) throw refuse('请上传证件材料')
    return submit(user.id, 'agent', agentPropertyCertificate ? { agentPropertyCertificate } : { agentQualificationCertificate })
  })
}
