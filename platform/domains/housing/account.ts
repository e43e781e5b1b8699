import type { HouseSession } from '@/api/houseAccount'
import type { HousePublisherDetail, HouseViewingComment } from '@/api/houseListings'
import type { Platform } from '../../platform'
import { ok, refuse } from '../../replies'
import { formatTime } from '../../times'
import { isSimulatedAccount, users } from '../people/records'
import { allListings } from './records/listings'
import { certificationOf, companyName, profiles, publisherOf, toHouseUser } from './records/people'

const DAY = 24 * 3600_000
const comments = [
  '房东很耐心，房子和照片一致，看房很顺利。',
  '约的时间很准时，小区环境介绍得很详细。',
  '房子不错，就是离地铁比描述的稍远一点。',
  '沟通爽快，合同条款讲得清楚。',
  '带看了三套，都很符合要求，推荐。',
  '回复及时，第二天就签约了。',
]

/** Housing: login, profiles and the pages of publishers. */
export function serveHouseAccounts(platform: Platform) {
  const { api, db, schedule, tokens } = platform

  api.post('/house/user/login', 'user', ({ user }) =>
    ok<HouseSession>({ access_token: tokens.issue('house', user.id), QmUser: toHouseUser(db, user) }),
  )

  api.post('/house/user/updateUserInfo', 'house', ({ user, text }) => {
    const [username, phone] = [text('username'), text('phone')]
    if (!username) throw refuse('请填写用户名')
    if (!/^[\d-]{5,20}$/.test(phone)) throw refuse('请填写正确的电话号码')
    const profile = { username, phone, avatar: text('avatar') }
    const existing = db(profiles).get(user.id)
    if (existing) Object.assign(existing, profile)
    else db(profiles).add({ id: user.id, ...profile })
    return ok(null, '修改成功')
  })

  /** Comments made after viewings. Only simulated accounts have some. */
  function commentsOn(userId: number): HouseViewingComment[] {
    if (!isSimulatedAccount({ id: userId })) return []
    const writers = db(users).list((user) => user.id !== userId && isSimulatedAccount(user))
    return Array.from({ length: 2 + (userId % 4) }, (_, at) => {
      const writer = writers[(userId + at * 3) % writers.length]!
      return {
        id: userId * 10 + at,
        qmUser: { username: writer.nickName, avatar: writer.avatar },
        score: 5 - ((userId + at) % 3 === 0 ? 1 : 0),
        osaDate: formatTime(schedule.now() - (at * 9 + 2) * DAY).slice(0, 10),
        comment: comments[(userId + at) % comments.length]!,
      }
    })
  }

  api.post('/house/publisher/detail', 'house', ({ user, number }) => {
    const id = number('id')
    // Only users with listings have a page that others can open.
    const listings = allListings(db).filter(({ ownerId }) => ownerId === id)
    if (!listings.length && id !== user.id) throw refuse('发布人不存在')
    const certification = certificationOf(db, id)
    const viewingsList = commentsOn(id)
    return ok<HousePublisherDetail>({
      ...publisherOf(db, id),
      ...(certification && { company: { licenseCName: companyName(certification) } }),
      serviceTime: viewingsList.length ? 1 + (id % 6) : 0,
      view: viewingsList.length * 4,
      viewingsList,
    })
  })
}
