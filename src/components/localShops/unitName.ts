/** What a unit of goods is called. "默认" is only how those without specifications are kept. */
export const unitName = (name?: string) => (name === '默认' ? '' : (name ?? ''))
