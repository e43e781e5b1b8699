/** What an empty search field proposes. */
export const EXAMPLE = '奔驰'

/** What many people look for first; the server knows what each means. */
export const quickFilters = ['3万以内', '3-5万', '5-8万', '8-15万', '15-20万', 'SUV', '准新车', '练手车', '城市代步']
