import type { Id } from '@/core/request'
import { bus, useBus } from '@/kit/bus'
import { onPageUnload } from '@/kit/page'

/** When the page goes, the lists below it hear which videos have lost their like or their collection meanwhile. */
export function tellOfWithdrawnVideos({ tellsOfCollected = true } = {}) {
  const unliked = new Set<Id>()
  const uncollected = new Set<Id>()
  const note = (withdrawn: Set<Id>, id: Id, isOn: unknown) => (Number(isOn) === 1 ? withdrawn.delete(id) : withdrawn.add(id))
  useBus('likeOperate', ({ id, userlike }) => note(unliked, id, userlike))
  useBus('collectOperate', ({ id, isCollect }) => note(uncollected, id, isCollect))
  onPageUnload(() => {
    if (uncollected.size && tellsOfCollected) bus.emit('uncollectIds', [...uncollected])
    if (unliked.size) bus.emit('unlikeIds', [...unliked])
  })
}
