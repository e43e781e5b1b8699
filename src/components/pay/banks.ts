/** The banks whose cards can be added, with the codes in the names of their pictures. */
const codes: Record<string, string> = {
  中国银行: 'BOC',
  农业银行: 'ABC',
  工商银行: 'ICBC',
  建设银行: 'CCB',
  招商银行: 'CBC',
  邮政银行: 'PSBC',
}

export const bankOptions = Object.keys(codes).map((name) => ({ value: name, text: name }))

/** The logo and the background of a bank's cards. Undefined for a bank without pictures. */
export function bankPictures(name: string) {
  const code = Object.hasOwn(codes, name) && codes[name]
  return code ? { logo: `/static/bankCard/${code}-logo.png`, background: `/static/bankCard/${code}-bg.png` } : undefined
}
