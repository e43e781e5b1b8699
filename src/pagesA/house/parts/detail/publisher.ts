/** Ways from a listing to the person behind it. */
import type { HouseProperty, HousePublisher } from '@/api/houseListings'
import { encodeAddress } from '@/components/chat/chatQuery'
import type { BegunText } from '@/components/chat/unsentText'
import { isMe } from '@/core/session'
import { makePhoneCall } from '@/kit/device'
import { actionSheet, toast } from '@/kit/feedback'
import { nav } from '@/kit/nav'

/** Others are agents and companies. */
export const isLandlord = ({ role }: Pick<HousePublisher, 'role'>) => Number(role) === 1

export const openPublisher = ({ id }: Pick<HousePublisher, 'id'>) => nav.push('/pagesA/house/ownerInfo/person', { id })

/** With the listing's title the question is begun: who has many must know which one is meant. */
export function askPublisher(publisher: Pick<HousePublisher, 'id' | 'username' | 'avatar'> | undefined, title = '') {
  if (!publisher) return
  if (isMe(publisher.id)) return toast('这是您自己发布的房源')
  const { id, username, avatar } = publisher
  const them = { receiver: id, receiverType: 1, name: username, avatar: encodeAddress(avatar) }
  const text = title && `您好，我想咨询“${title}”`
  nav.push('/pagesA/message/chatPage', { msgType: 1, senderType: 1, ...them }, { handed: { text } satisfies BegunText })
}

export const callPublisher = (publisher: Pick<HousePublisher, 'phone'> | undefined) => makePhoneCall(publisher?.phone ?? '')

/** A visit is agreed upon with the publisher, who has said when it is possible. */
export async function arrangeVisit({ qmUser, title: name, viewHouseTimeText }: HouseProperty) {
  const ways = [
    ['在线联系', askPublisher],
    ['电话咨询', callPublisher],
  ] as const
  const title = viewHouseTimeText ? `看房时间：${viewHouseTimeText}` : '与房东约定看房时间'
  const way = await actionSheet(
    ways.map(([name]) => name),
    { title },
  )
  await ways[way]?.[1](qmUser, name)
}
