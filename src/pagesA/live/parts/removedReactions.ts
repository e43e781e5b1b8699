import type { Id } from '@/core/request'
import { bus, useBus } from '@/kit/bus'
import { onPageUnload } from '@/kit/page'

/** When the page closes, tells the lists below it which videos have been unliked or removed from the collection. */
export function reportRemovedReactions({ reportsUncollected = true } = {}) {
  const unliked = new Set<Id>()
  const uncollected = new Set<Id>()
  const track = (removed: Set<Id>, id: Id, isOn: unknown) => (Number(isOn) === 1 ? removed.delete(id) : removed.add(id))
  useBus('likeOperate', ({ id, userlike }) => track(unliked, id, userlike))
  useBus('collectOperate', ({ id, isCollect }) => track(uncollected, id, isCollect))
  onPageUnload(() => {
    if (uncollected.size && reportsUncollected) bus.emit('uncollectIds', [...uncollected])
    if (unliked.size) bus.emit('unlikeIds', [...unliked])
  })
}
