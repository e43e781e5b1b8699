import { table, type Ground } from '../../records'
import { demoUser } from './records'

export interface Follow {
  id: number
  /** Who follows whom. */
  userId: number
  followedId: number
  createdAt: number
}

/** What a user does not want to see: 1 a comment of a short video, 2 a short video, 3 a live room, 4 a person. */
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

/** The demo seller is well known; the neighbours know each other. */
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

type Book = Pick<Ground, 'db'>

export const isFollowing = ({ db }: Book, userId: number, followedId: number) => !!db(follows).find({ userId, followedId })

export const areFriends = (book: Book, one: number, other: number) => isFollowing(book, one, other) && isFollowing(book, other, one)

export const isBlocked = ({ db }: Book, userId: number, type: BlockType, blockedId: number) =>
  !!db(blocks).find({ userId, type, blockedId })

/** Whether one of the two has blocked the other: then neither sees what the other publishes. */
export const areApart = (book: Book, one: number, other: number) => isBlocked(book, one, 4, other) || isBlocked(book, other, 4, one)
