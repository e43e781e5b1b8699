/** The picture settings for streamers. */

export const videoQualities = [
  { name: '超清', quality: '3' },
  { name: '高清', quality: '2' },
  { name: '标清', quality: '1' },
] as const

export interface Look<Value> {
  name: string
  value: Value
  picture: string
  /** Background colour of the name. */
  band: string
}

const style = (value: number, name: string, file: string, band: string): Look<number> => ({
  name,
  value,
  band,
  picture: `/static/live/style_${file}.png`,
})
export const styles = [style(0, '光滑', 'guanghua', '#e58fa4'), style(1, '自然', 'ziran', '#8fb59a')]

const filterRows: [name: string, file: string, band: string][] = [
  ['原生', 'normal', '#8a8f98'],
  ['白兰', 'bailan', '#8fb0c4'],
  ['超脱', 'chaotuo', '#5d7f9c'],
  ['纯真', 'chunzhen', '#d9a684'],
  ['粉嫩', 'fennen', '#e77fa6'],
  ['怀旧', 'huaijiu', '#a97a45'],
  ['蓝调', 'landiao', '#4a78d6'],
  ['浪漫', 'langman', '#a577d8'],
  ['清凉', 'qingliang', '#45b5b2'],
  ['日夕', 'rixi', '#e0803f'],
  ['唯美', 'weimei', '#d38fb4'],
  ['白色', 'white', '#a3a8b0'],
  ['香氛', 'xiangfen', '#dc9272'],
  ['映红', 'yinghong', '#d95562'],
  ['元气', 'yuanqi', '#e8a13a'],
  ['云上', 'yunshang', '#8aa0cc'],
]
export const filters = filterRows.map(([name, file, band]): Look<string> => ({
  name,
  value: `${file}.png`,
  band,
  picture: `/static/live/filter_${file}.png`,
}))

export const levels = [
  { name: '美颜', setting: 'beauty' },
  { name: '美白', setting: 'whiteness' },
  { name: '红润', setting: 'ruddiness' },
] as const

/** The default settings. */
export const defaultLook = { beautyStyle: 0, beauty: 0, whiteness: 0, ruddiness: 0, filter: 'normal.png' }
