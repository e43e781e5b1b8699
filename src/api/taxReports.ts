/** Tax reports about companies. A user has a limited number of queries for each kind of report. */
import { request, type ApiResponse, type Id } from '@/core/request'

export interface TaxReportKind {
  rid: Id
  /** Name of the report. */
  report: string
  /** Number of queries that the user has left. */
  num: number
}

/** A nested result with its own `code`: 200 if the report is ready. */
export interface TaxReportResult {
  code: number
  url?: string
  msg?: string
}

export const listTaxReportKinds = () => request<ApiResponse<TaxReportKind[]>>({ url: '/business/findRid', method: 'POST' })

export const findTaxReport = (company: { rid: Id; name: string; code: string }) =>
  request<ApiResponse<TaxReportResult | null>>({ url: '/business/findTax', method: 'POST', data: company })
