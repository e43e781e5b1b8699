import type { HelpTexts } from '../../localShops/help'

const icon = (name: string) => `/static/takeout/${name}.png`

export const takeoutHelp: HelpTexts = {
  topics: [
    {
      name: '订单问题',
      pic: icon('takeoutTarbar-3s'),
      questions: [
        ['下单后还能修改地址吗？', '商家接单前后都可以在订单详情里点“修改地址”，新地址需要在商家的配送范围内。'],
        ['订单一直没有人接怎么办？', '可以在订单里催单，或取消订单，支付的金额会原路退回。'],
        ['可以预约明天的餐吗？', '可以。结算时选择“预约配送”，再挑一个送达时间。'],
      ],
    },
    {
      name: '配送问题',
      pic: icon('rider'),
      questions: [
        ['配送费是怎么算的？', '配送费按商家到收货地址的距离计算，结算页显示的金额就是实际收取的金额。'],
        ['超过预计时间还没送到？', '请在订单里联系骑手或催单，超时后也可以申请售后。'],
      ],
    },
    {
      name: '退款与售后',
      pic: icon('takeout_refund'),
      questions: [
        ['退款多久到账？', '商家同意后，退款会原路退回：余额立即到账，微信和支付宝一般需要1至3个工作日。'],
        ['只有一样菜有问题，可以只退这一样吗？', '可以。申请售后时只勾选有问题的商品，并选择份数。'],
      ],
    },
    {
      name: '药品购买',
      pic: icon('ask_medicine'),
      questions: [
        ['购买处方药需要什么？', '需要填写用药人信息，并选择线下已确诊的疾病，药师审核后即可支付。'],
        ['处方药可以和其他店铺的商品一起结算吗？', '不可以，含处方药的订单需要单独结算。'],
      ],
    },
  ],
  feedback: [
    { name: '功能建议', pic: icon('edit_evaluate') },
    { name: '配送投诉', pic: icon('rider') },
    { name: '商家投诉', pic: icon('takeout_refund') },
  ],
  feedbackTypes: ['餐品质量', '配送服务', '商家服务', '支付与退款', '功能异常', '其他'],
}
