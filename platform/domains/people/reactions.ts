import type { Platform } from '../../platform'
import { table, type Ground } from '../../records'
import { demoUser } from './records'

export type ReactionKind = 'videoLike' | 'videoCollect' | 'commentLike' | 'momentLike' | 'momentCommentLike'

/** Somebody likes or keeps something. */
export interface Reaction {
  id: number
  kind: ReactionKind
  targetId: number
  userId: number
  createdAt: number
}

const HOUR = 3600_000

/** The demo accounts have seen some videos and moments. */
export const reactions = table<Reaction>('reactions', ({ schedule }) => {
  const seen: [kind: ReactionKind, userId: number, targetIds: number[]][] = [
    ['videoLike', demoUser.buyer, [4, 9, 13, 18, 22, 27, 33, 38, 41, 46, 52, 57]],
    ['videoCollect', demoUser.buyer, [1, 9, 22, 30, 41]],
    ['videoLike', demoUser.seller, [2, 7, 15, 31]],
    ['videoCollect', demoUser.seller, [7, 44]],
    // Their authors have been told.
    ['videoLike', 5, [1, 11]],
    ['videoCollect', 7, [1, 11]],
    ...[4, 5, 6, 7, 8, 9].map((userId): [ReactionKind, number, number[]] => [
      'momentLike',
      userId,
      [1, 2, 3, 5, 8, 13].map((id) => id + (userId % 3)),
    ]),
  ]
  return seen.flatMap(([kind, userId, targetIds]) =>
    targetIds.map((targetId, at) => ({ kind, userId, targetId, createdAt: schedule.now() - (at + 1) * 5 * HOUR })),
  )
})

export const hasReacted = ({ db }: Pick<Ground, 'db'>, kind: ReactionKind, targetId: number, userId: number) =>
  !!db(reactions).find({ kind, targetId, userId })

export const countReactions = ({ db }: Pick<Ground, 'db'>, kind: ReactionKind, targetId: number) => db(reactions).count({ kind, targetId })

/** Gives a reaction or takes it back. False when it stood so already: a second like counts for nothing. */
export function react({ db, schedule }: Platform, kind: ReactionKind, targetId: number, userId: number, isGiven: boolean): boolean {
  const known = db(reactions).find({ kind, targetId, userId })
  if (!!known === isGiven) return false
  if (known) db(reactions).remove(known.id)
  else db(reactions).add({ kind, targetId, userId, createdAt: schedule.now() })
  return true
}
