/** The field of the filter by which a shop's goods are sorted; none for the shop's own order. */
export type ShopSort = '' | 'soldNum' | 'recent' | 'ratio'

export const shopSorts: { text: string; value: ShopSort }[] = [
  { text: '综合推荐', value: '' },
  { text: '销量', value: 'soldNum' },
  { text: '新品', value: 'recent' },
  { text: '佣金率', value: 'ratio' },
]
