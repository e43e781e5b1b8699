/** Tax reports of companies, of which a user may query a few of each kind. */
import { request, type ApiResponse, type Id } from '@/core/request'

export interface TaxReportKind {
  rid: Id
  /** Its name. */
  report: string
  /** How many queries the user has left. */
  num: number
}

/** A result of its own within the reply: 200 when the report is ready. */
export interface TaxReportResult {
  code: number
  url?: string
  msg?: string
}

export const listTaxReportKinds = () => request<ApiResponse<TaxReportKind[]>>({ url: '/business/findRid', method: 'POST' })

export const findTaxReport = (company: { rid: Id; name: string; code: string }) =>
  request<ApiResponse<TaxReportResult | null>>({ url: '/business/findTax', method: 'POST', data: company })
