/** The name of a unit. "默认" is only stored for goods without specifications, so it is not shown. */
export const unitName = (name?: string) => (name === '默认' ? '' : (name ?? ''))
