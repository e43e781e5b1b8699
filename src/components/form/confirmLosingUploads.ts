import { confirmDialog } from '@/kit/feedback'

/** Asks before a form closes while its pictures are still being uploaded. Resolves with true if the user leaves all the same. */
export const confirmLosingUploads = () =>
  confirmDialog({ content: '照片还在上传，现在离开需要重新选择', confirmText: '离开', cancelText: '继续等待' })
