/** Reasons for cancelling or declining a viewing. */
export interface ReasonQuestion {
  title: string
  /** The last one is "other" and needs a text. */
  reasons: readonly string[]
  placeholder: string
  /** Messages when no reason is chosen, and when the text is missing. */
  missing: string
  missingWords: string
}

/** For the person who wanted to see the home. */
export const cancelQuestion: ReasonQuestion = {
  title: '请选择取消原因',
  reasons: ['时间不合适', '房源不符合需求', '已找到其他房源', '房东未回复/联系不上房东', '预算问题', '其他原因'],
  placeholder: '请输入退款原因（最多可输入15字）',
  missing: '请选择取消原因',
  missingWords: '请输入其他原因',
}

/** For the publisher of the home. */
export const refuseQuestion: ReasonQuestion = {
  title: '请选择拒绝原因',
  reasons: ['时间冲突', '房源已租出', '租客信息不全/不实', '近期无法看房', '房屋维护中', '看房人数超限', '其他原因'],
  placeholder: '请输入拒绝原因（最多可输入15字）',
  missing: '请选择拒绝原因',
  missingWords: '请填写其他原因详细内容',
}
