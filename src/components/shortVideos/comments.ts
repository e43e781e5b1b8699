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

/**
 * The comment that the viewer is writing. `repliedTo` is the comment it replies to. If that is a reply itself, `thread` is the
 * comment on the video above it.
 */
interface Draft {
  content: string
  repliedTo?: VideoComment
  thread?: VideoComment
}

/** Loads the comments on a video, and sends new ones. `onCountChange` is called with each change in their number. */
export function useComments(video: ShortVideo, { linkedId, onCountChange }: { linkedId?: Id; onCountChange: (change: number) => void }) {
  const list = usePagedList(
    async (pageNum, pageSize) => {
      const request = listVideoComments({ id: video.id, pageNum, pageSize, hasMore: true, commentId: linkedId })
      const rows = await needList(request, { showErrors: true })
      if (pageNum === 1 && linkedId) openLinkedComment(rows[0])
      return { rows }
    },
    { id: ({ id }) => id },
  )

  /** Ids of the comments whose replies are shown. */
  const opened = reactive(new Set<Id>())
  let hasReportedMissing = false
  /**
   * Shows the replies to the first comment, which is the linked one or contains it. If neither is true, the user is told once
   * that the linked comment was deleted.
   */
  function openLinkedComment(first?: VideoComment) {
    const isThere = first && [first, ...(first.children ?? [])].some(({ id }) => isSameId(id, linkedId))
    if (isThere) opened.add(first.id)
    else if (!hasReportedMissing) toast('该评论已删除')
    hasReportedMissing = true
  }

  const like = createToggle({
    flag: 'userLikeComment',
    count: 'likeNum',
    delay: 200,
    send: ({ id }: VideoComment, isOn, signal) => (isOn ? likeVideoComment : unlikeVideoComment)({ id }, signal),
  })

  const draft = ref<Draft>({ content: '' })
  const placeholder = computed(() => (draft.value.repliedTo ? `@ ${draft.value.repliedTo.userName}` : '善语结善缘，恶言伤人心'))
  /** Keeps the text if the viewer has already begun a reply to the same comment. */
  function startReply(comment: VideoComment, thread?: VideoComment) {
    const content = draft.value.repliedTo?.id === comment.id ? draft.value.content : ''
    draft.value = { content, repliedTo: comment, thread }
  }
  function startComment() {
    if (!draft.value.content) draft.value = { content: '' }
  }

  function toInput({ content, repliedTo, thread }: Draft): VideoCommentInput {
    const input = { videoId: video.id, content }
    return repliedTo ? { ...input, mainParentId: thread?.id ?? 0, parentId: repliedTo.id, replyUserId: repliedTo.userId } : input
  }

  /**
   * Resolves with true if the comment was sent and the viewer has not begun another one. A refused comment stays in the field.
   */
  const [send, isSending] = useBusy(async () => {
    const sent = { ...draft.value }
    if (!sent.content.trim()) return false
    const stored = await dataOf(postVideoComment(toInput(sent)))
    if (!stored) return false
    onCountChange(1)
    const threadId = (sent.thread ?? sent.repliedTo)?.id
    // The list may have been reloaded in the meantime.
    const thread = list.rows.value.find(({ id }) => id === threadId)
    if (thread) {
      thread.children = [{ ...stored, parentId: thread.id }, ...(thread.children ?? [])]
      opened.add(thread.id)
    } else if (!threadId) list.rows.value = [stored, ...list.rows.value]
    if (threadId) toast('评论成功')
    const { content, repliedTo } = draft.value
    if (content !== sent.content || repliedTo?.id !== sent.repliedTo?.id) return false
    draft.value = { content: '' }
    return true
  })

  /** Removes a comment and its replies. */
  function drop(comment: VideoComment, thread?: VideoComment) {
    onCountChange(-1 - (thread ? 0 : (comment.children?.length ?? 0)))
    if (thread) thread.children = thread.children?.filter(({ id }) => id !== comment.id)
    else void list.removeLocally(comment)
  }

  return { list, opened, like, draft, placeholder, startReply, startComment, send, isSending, drop }
}
