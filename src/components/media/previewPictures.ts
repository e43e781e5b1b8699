import { openOverlay } from '@/kit/feedback/overlays'
import PictureViewer from '@/components/media/PictureViewer.vue'

/** Shows pictures full screen, beginning with one of them. A tap, the arrow and the back key close. */
export function previewPictures(pictures: readonly string[], index = 0) {
  if (pictures.length) void openOverlay(PictureViewer, { pictures, index, closeOnTap: true }, true)
}
