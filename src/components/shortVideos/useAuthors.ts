import { followUser } from '@/api/relations'
import type { ShortVideo } from '@/api/shortVideos'
import { getOtherUserInfo } from '@/api/user'
import { useBusy } from '@/core/busy'
import { dataOf, succeeds, type Id } from '@/core/request'
import { toast } from '@/kit/feedback'
import { nav } from '@/kit/nav'
import { onPageReturn } from '@/kit/page'

const AUTHOR_PAGE = '/pagesA/otherMainPage/index'

interface AuthorsOptions {
  videosBy: (userId: Id) => ShortVideo[]
  drop: (...videos: ShortVideo[]) => void
  /** The owner of the list, if all its videos are by one user. */
  ownerId?: Id
}

/** Lets the viewer follow the authors of a feed, and open their pages. */
export function useAuthors({ videosBy, drop, ownerId }: AuthorsOptions) {
  const [follow] = useBusy(async ({ userId }: ShortVideo) => {
    if (!(await succeeds(followUser({ followId: userId })))) return
    toast('关注成功')
    for (const video of videosBy(userId)) video.isFans = 1
  })

  let visited: Id | undefined
  function openAuthor({ userId }: ShortVideo) {
    // Goes back if the viewer has come from the author's page.
    if (ownerId !== undefined && nav.pages().at(-2)?.path === AUTHOR_PAGE) return nav.back()
    visited = userId
    nav.push(AUTHOR_PAGE, { userId })
  }
  // The viewer may have followed or blocked the author there.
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
