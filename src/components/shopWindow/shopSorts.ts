/** The filter field by which a shop's goods are sorted. Empty for the default order. */
export type ShopSort = '' | 'soldNum' | 'recent' | 'ratio'

export const shopSorts: { text: string; value: ShopSort }[] = [
  { text: '综合推荐', value: '' },
  { text: '销量', value: 'soldNum' },
  { text: '新品', value: 'recent' },
  { text: '佣金率', value: 'ratio' },
]
