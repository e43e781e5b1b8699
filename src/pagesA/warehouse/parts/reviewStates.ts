import type { WarehouseApplyRecord } from '@/api/warehouse'
import { iconApplyfail, iconApplying } from '@/core/pictures'

interface ReviewState {
  /** The short text for the list. */
  text: string
  icon: string
  heading: string
  message: string
}

export function reviewStateOf({ isAuditing, reason }: WarehouseApplyRecord): ReviewState | undefined {
  const states: Record<string, ReviewState> = {
    1: { text: '审核中…', icon: iconApplying, heading: '申请入驻审核中…', message: '自云仓入驻认证审核中，暂时无法编辑认证信息。' },
    2: { text: '申请成功', icon: '/static/icon/pass.png', heading: '申请入驻审核通过', message: '自云仓入驻认证审核通过。' },
    0: { text: '申请失败', icon: iconApplyfail, heading: '申请入驻审核失败', message: `自云仓入驻认证审核失败，${reason ?? ''}。` },
  }
  return states[String(isAuditing)]
}
