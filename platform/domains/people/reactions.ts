import type { Platform } from '../../platform'
import { table, type DataContext } from '../../records'
import { demoUser } from './records'

export type ReactionKind = 'videoLike' | 'videoCollect' | 'commentLike' | 'momentLike' | 'momentCommentLike'

/** A user has liked or collected something. */
export interface Reaction {
  id: number
  kind: ReactionKind
  targetId: number
  userId: number
  createdAt: number
}

const HOUR = 3600_000

/** Likes and collected videos of the demo users. */
export const reactions = table<Reaction>('reactions', ({ schedule }) => {
  const demoReactions: [kind: ReactionKind, userId: number, targetIds: number[]][] = [
    ['videoLike', demoUser.buyer, [4, 9, 13, 18, 22, 27, 33, 38, 41, 46, 52, 57]],
    ['videoCollect', demoUser.buyer, [1, 9, 22, 30, 41]],
    ['videoLike', demoUser.seller, [2, 7, 15, 31]],
    ['videoCollect', demoUser.seller, [7, 44]],
    // Likes for videos of the demo accounts, which they also get notices about.
    ['videoLike', 5, [1, 11]],
    ['videoCollect', 7, [1, 11]],
    ...[4, 5, 6, 7, 8, 9].map((userId): [ReactionKind, number, number[]] => [
      'momentLike',
      userId,
      [1, 2, 3, 5, 8, 13].map((id) => id + (userId % 3)),
    ]),
  ]
  return demoReactions.flatMap(([kind, userId, targetIds]) =>
    targetIds.map((targetId, at) => ({ kind, userId, targetId, createdAt: schedule.now() - (at + 1) * 5 * HOUR })),
  )
})

export const hasReacted = ({ db }: Pick<DataContext, 'db'>, kind: ReactionKind, targetId: number, userId: number) =>
  !!db(reactions).find({ kind, targetId, userId })

export const countReactions = ({ db }: Pick<DataContext, 'db'>, kind: ReactionKind, targetId: number) =>
  db(reactions).count({ kind, targetId })

/** Adds or removes a reaction. Returns false when nothing has changed, such as for a second like. */
export function setReaction({ db, schedule }: Platform, kind: ReactionKind, targetId: number, userId: number, isActive: boolean): boolean {
  const known = db(reactions).find({ kind, targetId, userId })
  if (!!known === isActive) return false
  if (known) db(reactions).remove(known.id)
  else db(reactions).add({ kind, targetId, userId, createdAt: schedule.now() })
  return true
}
