const statusTexts = ['', '待发货', '待收货', '已完成', '已取消', '已退款', '待支付']

/** A mall order's status as the order cards of chats word it. The code comes as a number or as its text. */
export const mallOrderStatusText = (status: number | string | null | undefined): string => statusTexts[Number(status)] ?? ''
