import { onBeforeUnmount, onMounted, reactive, ref, watch, type Ref } from 'vue'
import { native, type LivePusher, type LivePusherListener } from '@/kit/native'
import { actionSheet } from '@/kit/feedback'
import { clarities, plainLook } from './looks'

/** The streamer's camera, whose picture fills `place`. Its settings reach the preview and the viewers at once. */
export function useCamera(place: Readonly<Ref<HTMLElement | null>>, hear: LivePusherListener) {
  const settings = reactive({ ...plainLook, frontCamera: true, quality: 'FHD', waitingImage: '' })
  /** Why there is no picture. */
  const fault = ref('')
  let pusher: LivePusher | undefined

  onMounted(() => {
    pusher = native.openLivePusher(place.value!, { ...settings }, hear)
  })
  watch(settings, () => pusher?.update({ ...settings }))
  onBeforeUnmount(() => pusher?.release())

  return {
    settings,
    fault,
    /** True when there is a picture. */
    async show(): Promise<boolean> {
      fault.value = ''
      try {
        await pusher?.startPreview()
      } catch (reason) {
        fault.value = (reason as Error).message
      }
      return !fault.value
    },
    /** Rejects with words for the person. */
    send: async (pushUrl: string) => !!(await pusher?.start(pushUrl)),
    pause: () => pusher?.pause(),
    resume: () => pusher?.resume(),
    stop: () => pusher?.stop(),
    turn: () => (settings.frontCamera = !settings.frontCamera),
    async chooseClarity() {
      // Before any choice the picture is as clear as can be.
      const chosen = clarities.findIndex(({ quality }) => quality === settings.quality)
      const wanted =
        clarities[
          await actionSheet(
            clarities.map(({ name }) => name),
            { chosen: Math.max(0, chosen) },
          )
        ]
      if (wanted) settings.quality = wanted.quality
    },
  }
}

export type StudioCamera = ReturnType<typeof useCamera>
