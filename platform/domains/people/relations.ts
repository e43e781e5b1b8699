import { table, type DataContext } from '../../records'
import { demoUser } from './records'

export interface Follow {
  id: number
  /** `userId` follows `followedId`. */
  userId: number
  followedId: number
  createdAt: number
}

/** What is blocked: 1 a comment on a short video, 2 a short video, 3 a live room, 4 a user. */
export type BlockType = 1 | 2 | 3 | 4

export interface Block {
  id: number
  userId: number
  type: BlockType
  blockedId: number
  createdAt: number
}

const DAY = 24 * 3600_000
const FIRST_NEIGHBOUR = 4
const NEIGHBOURS = 10

/** The other demo users follow the demo seller, and some of each other. */
export const follows = table<Follow>('follows', ({ schedule }) => {
  const neighbours = Array.from({ length: NEIGHBOURS }, (_, at) => FIRST_NEIGHBOUR + at)
  const next = (at: number, by: number) => neighbours[(at + by) % NEIGHBOURS]!
  const pairs = [
    ...neighbours.map((id) => [id, demoUser.seller]),
    ...neighbours.flatMap((id, at) => [1, 2, 5].map((by) => [id, next(at, by)])),
    ...[demoUser.seller, 4, 5, 6, 7, 9].map((id) => [demoUser.buyer, id]),
    ...[demoUser.seller, 4, 5, 8].map((id) => [id, demoUser.buyer]),
    ...[4, 6, 10].map((id) => [demoUser.seller, id]),
  ] as [number, number][]
  return pairs.map(([userId, followedId], at) => ({ userId, followedId, createdAt: schedule.now() - ((at * 7) % 40) * DAY - DAY / 2 }))
})

export const blocks = table<Block>('blocks', ({ schedule }) => [
  { userId: demoUser.buyer, type: 4, blockedId: 13, createdAt: schedule.now() - 3 * DAY },
])

type DatabaseContext = Pick<DataContext, 'db'>

export const isFollowing = ({ db }: DatabaseContext, userId: number, followedId: number) => !!db(follows).find({ userId, followedId })

export const areFriends = (context: DatabaseContext, one: number, other: number) =>
  isFollowing(context, one, other) && isFollowing(context, other, one)

export const isBlocked = ({ db }: DatabaseContext, userId: number, type: BlockType, blockedId: number) =>
  !!db(blocks).find({ userId, type, blockedId })

/** Whether either user has blocked the other. Neither of them then sees what the other publishes. */
export const hasBlockBetween = (context: DatabaseContext, one: number, other: number) =>
  isBlocked(context, one, 4, other) || isBlocked(context, other, 4, one)
