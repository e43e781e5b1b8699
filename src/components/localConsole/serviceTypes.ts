/** Where a life service takes place. */
export const serviceTypes = [
  { value: 1, text: '到店' },
  { value: 2, text: '上门' },
] as const

/** Where a shop offers its services. */
export const shopTypes = [...serviceTypes, { value: 3, text: '全部' }] as const
