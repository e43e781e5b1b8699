import { confirmDialog } from '../feedback'

/**
 * Browsers open pickers and fill the clipboard only shortly after a tap. When the last tap is too
 * old, for instance after a permission prompt, this asks for another one.
 */
export const ensureRecentTap = async (question: string): Promise<boolean> =>
  navigator.userActivation?.isActive === false ? confirmDialog({ content: question, confirmText: '继续' }) : true
