const statusTexts = ['', '待发货', '待收货', '已完成', '已取消', '已退款', '待支付']

/** A mall order's status, as shown on order cards in chats. The code may be a number or a string. */
export const mallOrderStatusText = (status: number | string | null | undefined): string => statusTexts[Number(status)] ?? ''
