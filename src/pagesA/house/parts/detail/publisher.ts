/** Ways to contact the publisher of a listing. */
import type { HouseProperty, HousePublisher } from '@/api/houseListings'
import { encodeAddress } from '@/components/chat/chatQuery'
import type { InitialText } from '@/components/chat/unsentText'
import { isMe } from '@/core/session'
import { makePhoneCall } from '@/kit/device'
import { actionSheet, toast } from '@/kit/feedback'
import { nav } from '@/kit/nav'

/** Other publishers are agents and companies. */
export const isLandlord = ({ role }: Pick<HousePublisher, 'role'>) => Number(role) === 1

export const openPublisher = ({ id }: Pick<HousePublisher, 'id'>) => nav.push('/pagesA/house/ownerInfo/person', { id })

/** Opens the chat. The message starts with the listing's title, because the publisher may have several listings. */
export function askPublisher(publisher: Pick<HousePublisher, 'id' | 'username' | 'avatar'> | undefined, title = '') {
  if (!publisher) return
  if (isMe(publisher.id)) return toast('这是您自己发布的房源')
  const { id, username, avatar } = publisher
  const them = { receiver: id, receiverType: 1, name: username, avatar: encodeAddress(avatar) }
  const text = title && `您好，我想咨询“${title}”`
  nav.push('/pagesA/message/chatPage', { msgType: 1, senderType: 1, ...them }, { payload: { text } satisfies InitialText })
}

export const callPublisher = (publisher: Pick<HousePublisher, 'phone'> | undefined) => makePhoneCall(publisher?.phone ?? '')

/** Visits are arranged with the publisher directly. The sheet shows when viewings are possible. */
export async function arrangeVisit({ qmUser, title: name, viewHouseTimeText }: HouseProperty) {
  const contactMethods = [
    ['在线联系', askPublisher],
    ['电话咨询', callPublisher],
  ] as const
  const title = viewHouseTimeText ? `看房时间：${viewHouseTimeText}` : '与房东约定看房时间'
  const chosen = await actionSheet(
    contactMethods.map(([name]) => name),
    { title },
  )
  await contactMethods[chosen]?.[1](qmUser, name)
}
