import type { EventGuest, EventSignupForm, MeetingInvitation } from '@/api/events'
import type { Platform } from '../../platform'
import { table } from '../../records'
import { ok, refuse, rows } from '../../replies'
import { isPhone } from '../people/smsCodes'

interface Meeting extends MeetingInvitation {
  id: number
  isShow: 0 | 1
}

const DAY = 24 * 3600_000

const formatDay = (time: number) => {
  const day = new Date(time)
  return `${day.getFullYear()}年${day.getMonth() + 1}月${day.getDate()}日`
}

export const meetings = table<Meeting>('meetings', ({ schedule }) => [
  {
    isShow: 1,
    name: 'Orvane数字生活产业交流会',
    background:
      '越来越多的商家把线下门店、外卖和短视频放在一起经营。本次会议邀请平台商家、供应商和服务商面对面交流经验，共同讨论下一年的合作计划。',
    sponsor: JSON.stringify(['Orvane商家成长中心', 'Orvane数字生活研究院']),
    sponsorInfo: '商家成长中心为平台商家提供开店培训、经营诊断和供应链对接，已在全国举办八十余场交流活动。',
    theme: JSON.stringify(['一家店如何同时做好线上和线下', '短视频与直播带来的新客流', '自云仓与产品代理的合作模式']),
    time: `${formatDay(schedule.now() + 20 * DAY)} 14:00`,
    agenda: JSON.stringify([
      { time: '13:30-14:00', content: '来宾签到' },
      { time: '14:00-15:00', content: '主题分享：一家店的全渠道经营' },
      { time: '15:00-16:00', content: '圆桌讨论：短视频带来了什么' },
      { time: '16:00-17:00', content: '合作洽谈与自由交流' },
    ]),
    address: '杭州市西湖区文三路样本大厦3楼会议厅',
    advantage: JSON.stringify([
      { title: '一个账号，全部生意', content: '商城、外卖、同城服务和直播共用一套店铺资料与客户。' },
      { title: '仓配一体', content: '自云仓代为存储和发货，多地当日送达。' },
      { title: '培训陪跑', content: '新商家入驻后三十天内有专人指导。' },
    ]),
    scale: '约200人',
  },
  {
    isShow: 0,
    name: '春季选品会',
    background: '',
    sponsor: '[]',
    sponsorInfo: '',
    theme: '[]',
    time: `${formatDay(schedule.now() - 60 * DAY)} 10:00`,
    agenda: '[]',
    address: '杭州市西湖区文三路样本大厦1楼',
    advantage: '[]',
    scale: '约80人',
  },
])

interface MeetingGuest {
  id: number
  userId: number
  /** 0 for guests who signed up without a particular meeting. */
  meetingId: number
  name: string
  phone: string
}

export const meetingGuests = table<MeetingGuest>('meetingGuests')
export const conferenceSignups = table<EventSignupForm & { id: number; userId: number }>('conferenceSignups')

const companyFields = [
  'unitName',
  'contactAddress',
  'email',
  'license',
  'unitBrief',
  'contactName',
  'contactPhone',
  'contactEmail',
] as const

/** Meetings that the platform invites to, and the sign-ups for them. */
export function serveEvents({ api, db }: Platform) {
  api.post('/activity/meeting/list', 'user', ({ text, number, ...page }) =>
    rows(
      db(meetings).list(({ isShow }) => !text('isShow') || isShow === number('isShow')),
      page,
    ),
  )

  api.post('/activity/meeting/sign', 'user', ({ user, text, number }) => {
    const meetingId = text('meetingId') ? db(meetings).need(number('meetingId'), '会议不存在').id : 0
    const guest = { meetingId, name: text('name'), phone: text('phone') }
    if (!guest.name || !isPhone(guest.phone)) throw refuse('请填写姓名和正确的手机号')
    if (db(meetingGuests).find({ meetingId, phone: guest.phone })) throw refuse('该手机号已报名')
    db(meetingGuests).add({ ...guest, userId: user.id })
    return ok(null, '报名成功')
  })

  api.post('/activity/signup', 'user', ({ user, body, text }) => {
    if (companyFields.some((field) => !text(field))) throw refuse('请填写完整的企业信息')
    const form = body as EventSignupForm
    const isComplete = ({ name, phone }: EventGuest) => !!name && isPhone(phone)
    if (!Array.isArray(form.members) || !form.members.length || !form.members.every(isComplete)) throw refuse('请填写参会嘉宾')
    db(conferenceSignups).add({ ...form, userId: user.id })
    return ok(null, '报名成功')
  })
}
