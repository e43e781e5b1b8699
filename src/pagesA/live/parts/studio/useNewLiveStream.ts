import { computed, reactive, ref } from 'vue'
import { getLiveAuthStatus } from '@/api/liveAuth'
import { createLiveRoom, listLiveClasses, type MyLiveRoom, type NewLiveRoom } from '@/api/myLiveStreams'
import { askPermission } from '@/components/permission/permissionChecker'
import { readLiveDraft } from '@/components/shopWindow/liveDraft'
import { useBusy } from '@/core/busy'
import { draftKeys } from '@/core/drafts'
import { reverseGeocode } from '@/core/mapService'
import { dataOf, isSameId, type Id } from '@/core/request'
import { chooseAndUploadImages, withoutToken } from '@/core/uploads'
import { getLocation } from '@/kit/device'
import { actionSheet, maskWhile, toast } from '@/kit/feedback'
import { onPageReturn } from '@/kit/page'
import { storage } from '@/kit/storage'

/** Text of the start button by the status of the permission to go live. */
const startTexts: Record<number, string> = {
  0: '申请直播权限',
  1: '直播申请审核中',
  2: '开始视频直播',
  3: '直播申请拒绝',
}
const UNKNOWN = 999

async function findCity(): Promise<string> {
  if (!(await askPermission('location', { message: '用于在直播间显示您所在的城市' }))) return ''
  const place = await getLocation()
    .then(reverseGeocode)
    .catch(() => undefined)
  if (!place?.city) toast('暂时无法获取位置，请稍后再试')
  return place?.city ?? ''
}

/** What a live stream needs before it can start, including the permission to go live. */
export function useNewLiveStream() {
  const form = reactive({ title: '', cover: '', city: '' })

  const permission = ref(UNKNOWN)
  const startText = ref('直播权限查询中')
  async function loadPermission() {
    const found = await dataOf(getLiveAuthStatus(), { quiet: true })
    if (!found) return
    permission.value = Number(found.status ?? 0)
    startText.value = startTexts[permission.value] ?? startText.value
  }
  void loadPermission()
  // The user may have applied in the meantime.
  onPageReturn(loadPermission)

  const classes = ref<{ id: Id; className: string }[]>([])
  const classId = ref<Id>()
  const chosenClass = computed(() => classes.value.findIndex(({ id }) => isSameId(id, classId.value)))
  const [chooseClass] = useBusy(async () => {
    if (!classes.value.length) classes.value = (await dataOf(listLiveClasses())) ?? []
    if (!classes.value.length) return
    const names = classes.value.map(({ className }) => className)
    classId.value = classes.value[await actionSheet(names, { title: '选择直播类型', chosen: chosenClass.value })]?.id ?? classId.value
  })

  const [chooseCover] = useBusy(async () => {
    const [arrived] = await chooseAndUploadImages({ transfer: withoutToken })
    form.cover = arrived ?? form.cover
  })

  const [choosePlace] = useBusy(async () => {
    const choice = await actionSheet(['显示位置', '隐藏位置'], { chosen: form.city ? 0 : 1 })
    if (choice === 0) form.city = await maskWhile(findCity(), '定位中...')
    if (choice === 1) form.city = ''
  })

  function findMissing() {
    if (!form.title.trim()) return '请输入直播标题'
    if (classId.value === undefined) return '请选择直播类型'
    return form.cover ? '' : '请上传直播封面'
  }
  /** If something is missing, the user is told what. */
  function isComplete(): boolean {
    const missing = findMissing()
    if (missing) toast(missing)
    return !missing
  }

  /** Creating a room removes the goods from storage. If that room never starts, the next one gets them from here. */
  let lastGoods: NewLiveRoom['data'] = []

  /** Resolves with undefined if the server refuses, after telling the user why. */
  async function create(): Promise<MyLiveRoom | undefined> {
    const liveTitle = form.title.trim()
    const draft = readLiveDraft()
    const data = draft.length ? draft : lastGoods
    const room = await dataOf(
      createLiveRoom({
        liveTitle,
        liveClassId: classId.value!,
        liveStatus: '0',
        liveCover: form.cover,
        prodIds: '',
        in_top: '',
        canBackPlay: 0,
        data,
        city: form.city || undefined,
      }),
    )
    if (!room) return undefined
    lastGoods = data
    storage.remove(draftKeys.live)
    return { ...room, liveTitle, liveCover: form.cover }
  }

  return {
    form,
    permission,
    startText,
    className: computed(() => classes.value[chosenClass.value]?.className),
    chooseClass,
    chooseCover,
    choosePlace,
    isComplete,
    create,
  }
}

export type NewLiveStream = ReturnType<typeof useNewLiveStream>
