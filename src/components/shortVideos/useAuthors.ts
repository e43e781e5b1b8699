import { followUser } from '@/api/relations'
import type { ShortVideo } from '@/api/shortVideos'
import { getOtherUserInfo } from '@/api/user'
import { useBusy } from '@/core/busy'
import { dataOf, isTaken, type Id } from '@/core/request'
import { toast } from '@/kit/feedback'
import { nav } from '@/kit/nav'
import { onPageReturn } from '@/kit/page'

const AUTHOR_PAGE = '/pagesA/otherMainPage/index'

interface AuthorsOptions {
  videosBy: (userId: Id) => ShortVideo[]
  drop: (...videos: ShortVideo[]) => void
  /** Whose list it is, when it is one person's. */
  ownerId?: Id
}

/** What a viewer has to do with the authors of a feed. */
export function useAuthors({ videosBy, drop, ownerId }: AuthorsOptions) {
  const [follow] = useBusy(async ({ userId }: ShortVideo) => {
    if (!(await isTaken(followUser({ followId: userId })))) return
    toast('关注成功')
    for (const video of videosBy(userId)) video.isFans = 1
  })

  let visited: Id | undefined
  function openAuthor({ userId }: ShortVideo) {
    // The author's page may be where the viewer has come from.
    if (ownerId !== undefined && nav.pages().at(-2)?.path === AUTHOR_PAGE) return nav.back()
    visited = userId
    nav.push(AUTHOR_PAGE, { userId })
  }
  // On their page the viewer may have followed or blocked them.
  onPageReturn(async () => {
    const userId = visited
    visited = undefined
    const author = userId === undefined ? undefined : await dataOf(getOtherUserInfo(userId), { quiet: true })
    if (!author) return
    const videos = videosBy(userId!)
    if (Number(author.blocked)) drop(...videos)
    else for (const video of videos) video.isFans = author.isFollow
  })

  return { follow, openAuthor }
}
