import type { ApiResponse, ApiRows, NestedPage } from '@/core/reply'

/** `pageNum` starts at 1. */
export interface Page {
  pageNum: number
  pageSize: number
}

export const ok = <T>(data: T, msg = '操作成功'): ApiResponse<T> => ({ code: 200, msg, data })

function pageOf<T, Shown>(list: T[], { pageNum, pageSize }: Page, show?: (row: T) => Shown): Shown[] {
  const page = list.slice((pageNum - 1) * pageSize, pageNum * pageSize)
  return show ? page.map(show) : (page as unknown[] as Shown[])
}

/** One page of a list, as `rows` and `total`. `show` converts each record to what the app reads. */
export const rows = <T, Shown = T>(list: T[], page: Page, show?: (row: T) => Shown): ApiRows<Shown> => ({
  code: 200,
  msg: '查询成功',
  rows: pageOf(list, page, show),
  total: list.length,
})

/** Like `rows`, but in the format of the goods lists: `data.data` and `data.total`. */
export const nestedPage = <T, Shown = T>(list: T[], page: Page, show?: (row: T) => Shown): ApiResponse<NestedPage<Shown>> =>
  ok({ data: pageOf(list, page, show), total: list.length })

/** Ends a request early: `throw refuse('余额不足')`. */
export class Refusal extends Error {
  constructor(
    readonly code: number,
    message: string,
  ) {
    super(message)
  }

  get reply() {
    return { code: this.code, msg: this.message, data: null }
  }
}

/** A failure whose text the app shows. */
export const refuse = (msg: string) => new Refusal(500, msg)

/** A warning that the calling page handles itself. */
export const warn = (msg: string) => new Refusal(900, msg)

export const signedOut = () => new Refusal(401, '登录状态已过期')
