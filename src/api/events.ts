/** Conferences and meetings: invitations and registration. */
import { request, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import type { Flag, Paging } from './values'

export interface EventGuest {
  name: string
  position: string
  phone: string
  gender: string
  nationality: string
  idcard: string
  passport: string
  brief: string
  photo: string
}

/** A company's registration for a conference. */
export interface EventSignupForm {
  unitName: string
  unitWebsite: string
  contactAddress: string
  email: string
  /** Picture URL of the business licence. */
  license: string
  logo: string
  unitBrief: string
  members: EventGuest[]
  contactName: string
  contactPhone: string
  contactEmail: string
}

export interface MeetingInvitation {
  id: Id
  name: string
  background: string
  /** JSON text of an array of strings, like `theme`. */
  sponsor: string
  sponsorInfo: string
  theme: string
  time: string
  /** JSON text of an array of `{ time, content }`. */
  agenda: string
  address: string
  /** JSON text of an array of `{ title, content }`. */
  advantage: string
  scale: string
}

export const submitActivitySignup = (form: EventSignupForm) => request<ApiResponse>({ url: '/activity/signup', method: 'POST', data: form })

/** `isShow` 1 returns only the meetings that are currently announced. */
export const listActivityMeetings = (filter: Paging & { isShow?: Flag }) =>
  request<ApiRows<MeetingInvitation>>({ url: '/activity/meeting/list', method: 'POST', data: filter })

export const signActivityMeeting = (guest: { meetingId?: Id; name: string; phone: string }) =>
  request<ApiResponse>({ url: '/activity/meeting/sign', method: 'POST', data: guest })
