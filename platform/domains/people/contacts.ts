/*
 * Serves follows and blocks between users, both stored as rows that point from one user to
 * another. The two sets of follow endpoints share `follow` and `unfollow`, so their checks and
 * notices are the same. Blocking a user also ends the follows in both directions, and `follow`
 * refuses while a block stands between the two. The lists show the newest rows first.
 */
import type { BlockRow, RelationRow } from '@/api/relations'
import type { Platform } from '../../platform'
import { ok, refuse, rows, type Page } from '../../replies'
import { liveRooms } from '../live/records/liveRooms'
import { videoComments, videos } from '../live/records/videos'
import { roomConnectionsOf } from '../live/rooms/roomConnections'
import { notify } from './notices'
import { toPublicUser } from './profile'
import { users, type User } from './records'
import { hasBlockBetween, blocks, follows, isFollowing, type BlockType } from './relations'

/** Follows between users, and what users have blocked. */
export function serveContacts(platform: Platform) {
  const { api, db, schedule } = platform

  // The check for oneself compares objects, not ids, so `user` has to be the very object that the
  // users table returns.
  const needOther = (user: User, id: string) => {
    const other = db(users).need(id, '用户不存在')
    if (other === user) throw refuse('不能对自己进行该操作')
    return other
  }

  function follow(user: User, id: string) {
    const other = needOther(user, id)
    if (hasBlockBetween(platform, user.id, other.id)) throw refuse('对方在您的黑名单中，或已将您拉黑')
    // Following again does nothing: no second row and no new notice.
    if (isFollowing(platform, user.id, other.id)) return
    db(follows).add({ userId: user.id, followedId: other.id, createdAt: schedule.now() })
    notify(platform, 'follow', { userId: other.id, actorId: user.id })
  }
  const unfollow = (userId: number, followedId: number) => db(follows).removeAll({ userId, followedId })

  api.post('/live/video/follow', 'user', ({ user, text }) => {
    follow(user, text('followId'))
    return ok(null, '关注成功')
  })
  // Despite its path, this ends a follow; it doesn't report one.
  api.post('/live/video/isFollow', 'user', ({ user, number }) => {
    unfollow(user.id, number('followId'))
    return ok(null, '已取消关注')
  })

  // Profile pages have their own endpoints for the same.
  api.get('/user/fans/isFans/:userId', 'user', ({ user, number }) => ok(null, isFollowing(platform, user.id, number('userId')) ? '1' : '0'))
  api.get('/user/fans/intoFans/:userId', 'user', ({ user, text }) => {
    follow(user, text('userId'))
    return ok(null, '关注成功')
  })
  api.get('/user/fans/turnFans/:userId', 'user', ({ user, number }) => {
    unfollow(user.id, number('userId'))
    return ok(null, '已取消关注')
  })

  // Reverses `ids` in place, so callers must pass an array of their own, as the `map` calls below
  // do. `isFollow` tells whether the viewer follows the person, even when the list belongs to
  // somebody else.
  const pageOf = (ids: number[], viewer: User, page: Page): RelationRow[] =>
    rows(ids.reverse(), page, (id): RelationRow => {
      const person = db(users).need(id, '')
      return { ...toPublicUser(person), introduce: person.introduce ?? '', isFollow: isFollowing(platform, viewer.id, id) ? 1 : 0 }
    }).rows

  // Without a `userId`, these lists are the user's own.
  api.post('/user/fans/getFollowList', 'user', ({ user, number, ...page }) =>
    ok(
      pageOf(
        db(follows)
          .list({ userId: number('userId') || user.id })
          .map(({ followedId }) => followedId),
        user,
        page,
      ),
    ),
  )
  // Reads the follow rows from the other side: it looks for the followed user and lists those who
  // follow.
  api.post('/user/fans/getFansList', 'user', ({ user, number, ...page }) =>
    ok(
      pageOf(
        db(follows)
          .list({ followedId: number('userId') || user.id })
          .map(({ userId }) => userId),
        user,
        page,
      ),
    ),
  )

  // Finds the target for each block type, so a block is stored only for something that exists.
  // Type 4 goes through `needOther`, which keeps users from blocking themselves.
  const blockable: Record<BlockType, (id: string, user: User) => { id: number }> = {
    1: (id) => db(videoComments).need(id, '该评论已删除'),
    2: (id) => db(videos).need(id, '视频不存在'),
    3: (id) => db(liveRooms).need(id, '直播间不存在'),
    4: (id, user) => needOther(user, id),
  }

  api.post('/live/block', 'user', ({ user, text, number }) => {
    const type = number('type') as BlockType
    // An unknown type has no finder, so `target` is undefined and the request is refused below.
    const target = blockable[type]?.(text('blockId'), user)
    if (!target) throw refuse('屏蔽类型不正确')
    const block = { userId: user.id, type, blockedId: target.id }
    // The search leaves out `createdAt`, so blocking the same target twice keeps the first row.
    if (!db(blocks).find(block)) db(blocks).add({ ...block, createdAt: schedule.now() })
    // These steps also run when the block already existed.
    if (type === 4) {
      unfollow(user.id, target.id)
      unfollow(target.id, user.id)
      roomConnectionsOf(platform).separateBlockedUsers(user.id, target.id)
    }
    return ok(null, '屏蔽成功')
  })

  api.post('/live/block/cancel', 'user', ({ user, number }) => {
    // Only blocks of users can be lifted here. The follows that the block removed are not
    // restored.
    db(blocks).removeAll({ userId: user.id, type: 4, blockedId: number('id') })
    return ok(null, '已取消屏蔽')
  })

  api.post('/live/block/list', 'user', ({ user, ...page }) =>
    rows(db(blocks).list({ userId: user.id, type: 4 }).reverse(), page, ({ blockedId }): BlockRow => {
      const { avatar, nickName, introduce = '' } = db(users).need(blockedId, '')
      return { blockId: blockedId, userPic: avatar, userName: nickName, introduce }
    }),
  )
}
