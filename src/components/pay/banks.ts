/** The banks whose cards can be added, each with the code of its pictures. */
const codes: Record<string, string> = {
  中国银行: 'BOC',
  农业银行: 'ABC',
  工商银行: 'ICBC',
  建设银行: 'CCB',
  招商银行: 'CBC',
  邮政银行: 'PSBC',
}

export const bankOptions = Object.keys(codes).map((name) => ({ value: name, text: name }))

/** Logo and ground of a bank's cards; undefined for a bank that has none. */
export function bankPictures(name: string) {
  const code = Object.hasOwn(codes, name) && codes[name]
  return code ? { logo: `/static/bankCard/${code}-logo.png`, ground: `/static/bankCard/${code}-bg.png` } : undefined
}
