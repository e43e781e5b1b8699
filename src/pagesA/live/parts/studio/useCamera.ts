import { onBeforeUnmount, onMounted, reactive, ref, watch, type Ref } from 'vue'
import { native, type LivePusher, type LivePusherListener } from '@/kit/native'
import { actionSheet } from '@/kit/feedback'
import { videoQualities, defaultLook } from './looks'

/** The streamer's camera, shown in `container`. Changed settings apply to the preview and the stream at once. */
export function useCamera(container: Readonly<Ref<HTMLElement | null>>, onStateChange: LivePusherListener) {
  const settings = reactive({ ...defaultLook, frontCamera: true, quality: 'FHD', waitingImage: '' })
  /** Why there is no picture. */
  const error = ref('')
  let pusher: LivePusher | undefined

  onMounted(() => {
    pusher = native.openLivePusher(container.value!, { ...settings }, onStateChange)
  })
  watch(settings, () => pusher?.update({ ...settings }))
  onBeforeUnmount(() => {
    pusher?.release()
    // Whoever is still waiting, for a permission for example, must not switch the camera on again.
    pusher = undefined
  })

  return {
    settings,
    error,
    /** Resolves with true if there is a picture. */
    async startPreview(): Promise<boolean> {
      error.value = ''
      try {
        await pusher?.startPreview()
      } catch (reason) {
        error.value = (reason as Error).message
      }
      return !error.value
    },
    /** Rejects with a message for the user. */
    startStream: async (pushUrl: string) => !!(await pusher?.start(pushUrl)),
    pause: () => pusher?.pause(),
    resume: () => pusher?.resume(),
    stop: () => pusher?.stop(),
    switchCamera: () => (settings.frontCamera = !settings.frontCamera),
    async chooseClarity() {
      // The initial quality is not in the list, but corresponds to the best one.
      const current = videoQualities.findIndex(({ quality }) => quality === settings.quality)
      const choice =
        videoQualities[
          await actionSheet(
            videoQualities.map(({ name }) => name),
            { chosen: Math.max(0, current) },
          )
        ]
      if (choice) settings.quality = choice.quality
    },
  }
}

export type StudioCamera = ReturnType<typeof useCamera>
