/*
 * Holds the static help page content for life services: topics with questions and answers,
 * feedback entries and complaint types. The answers quote limits such as one hour and 7 days as
 * plain text, so they have to be edited by hand when those rules change.
 */
import type { HelpTexts } from '../../localShops/help'

/**
 * `icon('service')` gives "/static/lifeServices/service.png".
 */
const icon = (name: string) => `/static/lifeServices/${name}.png`

/**
 * Each pair in `questions` is the question, then its answer. The merchants' topic writes its
 * picture path out because it lies outside the folder that `icon` uses.
 */
export const lifeHelp: HelpTexts = {
  topics: [
    {
      name: '预约上门',
      pic: icon('order_operate_icon4'),
      questions: [
        ['买了上门服务怎么预约？', '在订单详情里点“预约上门时间”，选择日期、时段和地址即可。每张券可以单独预约。'],
        ['可以修改或取消预约吗？', '距离上门时间一小时以上都可以。取消后券码仍然有效，可以重新预约或申请退款。'],
      ],
    },
    {
      name: '到店使用',
      pic: icon('store_locate'),
      questions: [
        ['到店怎么使用？', '出示订单里的券码或二维码，由商家核销。每份服务对应一个券码。'],
        ['券码可以给别人用吗？', '可以，但核销后无法恢复，请不要把券码告诉陌生人。'],
      ],
    },
    {
      name: '退款与售后',
      pic: icon('order_refund_icon1'),
      questions: [
        ['没有使用的券能退吗？', '未预约且未使用的券随时可以退款，过期未使用的券会自动退款。'],
        ['对服务不满意怎么办？', '服务完成后7天内可以申请售后。商家拒绝时，可以申请平台介入。'],
      ],
    },
    {
      name: '商家与员工',
      pic: '/static/lifeServicesSeller/shop_menu.png',
      questions: [
        ['怎么核销顾客的券？', '点底部的扫码按钮，扫描顾客出示的二维码。扫不出来时，可以在“我的”里用“输码验券”输入券码。'],
        ['为什么上门服务的券不能核销？', '顾客先预约上门时间，商家再分配服务人员，之后才能核销。员工只能核销分配给自己的预约。'],
        ['收入什么时候到账？', '服务完成后，收入会进入钱包，“售卖明细”里可以按月查看。'],
      ],
    },
  ],
  feedback: [
    { name: '功能建议', pic: icon('tip_order') },
    { name: '服务投诉', pic: icon('service') },
    { name: '商家投诉', pic: icon('link_store') },
  ],
  feedbackTypes: ['服务质量', '服务人员', '预约时间', '支付与退款', '功能异常', '其他'],
}
