import type { TaxReportKind, TaxReportResult } from '@/api/taxReports'
import { randomUUID } from 'node:crypto'
import { addresses } from '../../addresses'
import type { Platform } from '../../platform'
import { table } from '../../records'
import { ok } from '../../replies'

const kinds = ['企业纳税信用报告', '企业开票经营报告', '企业税务风险报告']
const FREE_QUERIES = 3

interface TaxReport {
  /** Random, because anybody with the address can read the report. */
  id: string
  userId: number
  /** Its place in `kinds`, from 1. */
  rid: number
  company: string
  code: string
}

const reports = table<TaxReport>('taxReports')

const escape = (text: string) => text.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`)

const toPage = ({ rid, company, code }: TaxReport) => `<!doctype html>
<html lang="zh-CN">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>${kinds[rid - 1]}</title>
<style>
  body { margin: 0; padding: 72px 20px 40px; font: 15px/1.7 system-ui, sans-serif; color: #222; background: #f4f6fb }
  h1 { margin: 0 0 4px; font-size: 22px }
  section { margin-top: 16px; padding: 16px; border-radius: 12px; background: #fff }
  dl { display: grid; grid-template-columns: 7em 1fr; gap: 8px; margin: 0 }
  dt { color: #888 }
  dd { margin: 0; overflow-wrap: anywhere }
  b { font-size: 40px; color: #1faa5d }
</style>
<h1>${kinds[rid - 1]}</h1>
<p>演示数据，不代表任何真实企业</p>
<section><dl><dt>企业名称</dt><dd>${escape(company)}</dd><dt>信用代码</dt><dd>${escape(code)}</dd></dl></section>
<section>综合评价<br><b>A</b><dl><dt>按期申报</dt><dd>近12个月全部按期</dd><dt>欠税记录</dt><dd>无</dd><dt>处罚记录</dt><dd>无</dd></dl></section>
</html>
`

/** Tax reports on companies. Every user has a few free queries of each kind. Companies with "拒绝" in the name are not found. */
export function serveTaxReports({ api, site, db }: Platform) {
  const countLeft = (userId: number, rid: number) => FREE_QUERIES - db(reports).count({ userId, rid })

  api.post('/business/findRid', 'user', ({ user }) =>
    ok<TaxReportKind[]>(kinds.map((report, at) => ({ rid: at + 1, report, num: countLeft(user.id, at + 1) }))),
  )

  api.post('/business/findTax', 'user', ({ user, text, number, request }) => {
    const [rid, company, code] = [number('rid'), text('name'), text('code')]
    const fail = (msg: string) => ok<TaxReportResult>({ code: 500, msg })
    if (!kinds[rid - 1]) return fail('报告类型不存在')
    if (countLeft(user.id, rid) < 1) return fail('查询次数已用完')
    if (!/^[0-9A-Z]{18}$/.test(code)) return fail('统一社会信用代码应为18位数字或大写字母')
    if (company.includes('拒绝')) return fail('未查询到该企业')
    const { id } = db(reports).add({ id: randomUUID(), userId: user.id, rid, company, code })
    return ok<TaxReportResult>({ code: 200, url: new URL(`${addresses.reports}/${id}`, request.url).href })
  })

  site.get(`${addresses.reports}/:id`, 'anyone', ({ text }) => {
    const report = db(reports).get(text('id'))
    if (!report) return new Response('报告不存在', { status: 404 })
    return new Response(toPage(report), { headers: { 'Content-Type': 'text/html; charset=utf-8' } })
  })
}
