/** Whole yuan with at most two decimals, from 1 on. */
export const isValidAmount = (text: string) => /^[1-9]\d*(\.\d{1,2})?$/.test(text.trim())

export const isAboveZero = (text: string) => Number(text) > 0 && Number.isFinite(Number(text))

/** The page's two uses. */
export const modeWord = (type = '1') => (type === '2' ? '提现' : '充值')
