/** At least 1 yuan, with two decimals at most. */
export const isValidAmount = (text: string) => /^[1-9]\d*(\.\d{1,2})?$/.test(text.trim())

export const isAboveZero = (text: string) => Number(text) > 0 && Number.isFinite(Number(text))

/** Type 2 is a withdrawal, everything else a recharge. */
export const modeName = (type = '1') => (type === '2' ? '提现' : '充值')
