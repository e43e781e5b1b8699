import { computed, reactive, ref } from 'vue'
import {
  likeVideoComment,
  listVideoComments,
  postVideoComment,
  unlikeVideoComment,
  type ShortVideo,
  type VideoComment,
  type VideoCommentInput,
} from '@/api/shortVideos'
import { useBusy } from '@/core/busy'
import { usePagedList } from '@/core/pagedList'
import { dataOf, isSameId, needList, type Id } from '@/core/request'
import { toast } from '@/kit/feedback'
import { createToggle } from './toggles'

/** What the viewer is writing. `answered` stands in `thread`, or is itself the comment on the video. */
interface Draft {
  content: string
  answered?: VideoComment
  thread?: VideoComment
}

/** The comments of one video, and what the viewer adds. `counted` hears by how many they become more or fewer. */
export function useComments(video: ShortVideo, { wantedId, counted }: { wantedId?: Id; counted: (change: number) => void }) {
  const list = usePagedList(
    async (pageNum, pageSize) => {
      const asked = listVideoComments({ id: video.id, pageNum, pageSize, hasMore: true, commentId: wantedId })
      const rows = await needList(asked, { tells: true })
      if (pageNum === 1 && wantedId) showWanted(rows[0])
      return { rows }
    },
    { id: ({ id }) => id },
  )

  /** The comments whose answers are shown. */
  const opened = reactive(new Set<Id>())
  let hasToldOfGone = false
  /** The wanted comment comes first, or the one that it answers. */
  function showWanted(first?: VideoComment) {
    const isThere = first && [first, ...(first.children ?? [])].some(({ id }) => isSameId(id, wantedId))
    if (isThere) opened.add(first.id)
    else if (!hasToldOfGone) toast('该评论已删除')
    hasToldOfGone = true
  }

  const like = createToggle({
    flag: 'userLikeComment',
    count: 'likeNum',
    rest: 200,
    send: ({ id }: VideoComment, isOn, signal) => (isOn ? likeVideoComment : unlikeVideoComment)({ id }, signal),
  })

  const draft = ref<Draft>({ content: '' })
  const placeholder = computed(() => (draft.value.answered ? `@ ${draft.value.answered.userName}` : '善语结善缘，恶言伤人心'))
  /** What was begun for the same comment stays. */
  function answer(comment: VideoComment, thread?: VideoComment) {
    const content = draft.value.answered?.id === comment.id ? draft.value.content : ''
    draft.value = { content, answered: comment, thread }
  }
  function beginAnew() {
    if (!draft.value.content) draft.value = { content: '' }
  }

  function toInput({ content, answered, thread }: Draft): VideoCommentInput {
    const input = { videoId: video.id, content }
    return answered ? { ...input, mainParentId: thread?.id ?? 0, parentId: answered.id, replyUserId: answered.userId } : input
  }

  /** True when the comment is there and nothing else has been begun. A refused one stays in the field. */
  const [send, isSending] = useBusy(async () => {
    const sent = { ...draft.value }
    if (!sent.content.trim()) return false
    const stored = await dataOf(postVideoComment(toInput(sent)))
    if (!stored) return false
    counted(1)
    const threadId = (sent.thread ?? sent.answered)?.id
    // The list may have been loaded anew meanwhile.
    const thread = list.rows.value.find(({ id }) => id === threadId)
    if (thread) {
      thread.children = [{ ...stored, parentId: thread.id }, ...(thread.children ?? [])]
      opened.add(thread.id)
    } else if (!threadId) list.rows.value = [stored, ...list.rows.value]
    if (threadId) toast('评论成功')
    const { content, answered } = draft.value
    if (content !== sent.content || answered?.id !== sent.answered?.id) return false
    draft.value = { content: '' }
    return true
  })

  /** Takes a comment out, with its answers. */
  function drop(comment: VideoComment, thread?: VideoComment) {
    counted(-1 - (thread ? 0 : (comment.children?.length ?? 0)))
    if (thread) thread.children = thread.children?.filter(({ id }) => id !== comment.id)
    else void list.drop(comment)
  }

  return { list, opened, like, draft, placeholder, answer, beginAnew, send, isSending, drop }
}
