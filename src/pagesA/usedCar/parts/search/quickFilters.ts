/** Suggested keyword in an empty search field. */
export const EXAMPLE_KEYWORD = '奔驰'

/** Popular searches. `parseKeyword` turns the price ranges into a filter; the server understands the others as keywords. */
export const quickFilters = ['3万以内', '3-5万', '5-8万', '8-15万', '15-20万', 'SUV', '准新车', '练手车', '城市代步']
