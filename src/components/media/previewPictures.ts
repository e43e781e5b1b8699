import { openOverlay } from '@/kit/feedback/overlays'
import PictureViewer from '@/components/media/PictureViewer.vue'

/** Shows pictures full screen, starting at `index`. A tap, the arrow or the back key closes them. */
export function previewPictures(pictures: readonly string[], index = 0) {
  if (pictures.length) void openOverlay(PictureViewer, { pictures, index, closeOnTap: true }, true)
}
