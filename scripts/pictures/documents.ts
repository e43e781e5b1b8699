import { glyph, picture, text, type Table } from './draw'

/** The platform's licences and its fee standard, as its file host has them. No one can take them for real ones. */
const LICENCES = [
  ['网络经营文化许可证', '经营范围　利用信息网络经营演出剧（节）目、表演'],
  ['仅销售预包装食品经营者备案信息采集表', '备案项目　仅销售预包装食品'],
  ['互联网药品信息服务资格证书', '服务性质　非经营性'],
  ['网络食品交易主体备案凭证', '备案类型　网络食品交易第三方平台提供者'],
  ['仅销售预包装食品经营者备案信息变更表', '变更事项　经营场所'],
  ['中华人民共和国增值电信业务经营许可证', '业务种类　信息服务业务'],
  ['营业执照', '经营范围　互联网信息服务、日用百货销售'],
]

const sample = (x: number, y: number, size: number) =>
  `<g opacity=".14" transform="rotate(-28 ${x} ${y})">${text('演示样本', x, y, size, '#D9342B', { spacing: 24 })}</g>`

const licence = ([title = '', matter = '']: string[]) => {
  const lines = [
    '企业名称　Orvane演示企业',
    '法定代表人　演示人员',
    '住　　所　演示市样本路1号',
    matter,
    '有效期限　长期',
    '编　　号　SAMPLE-0000-0000',
  ]
  return picture(
    750,
    1000,
    `<rect width="750" height="1000" fill="#F6EFDC"/><rect x="24" y="24" width="702" height="952" fill="#FFFDF6" stroke="#C9A24B" stroke-width="8"/><rect x="42" y="42" width="666" height="916" fill="none" stroke="#C9A24B" stroke-width="2"/>
    <circle cx="375" cy="140" r="50" fill="#D9342B"/>${glyph('star-fill', 341, 106, 68, '#FFD95A')}
    ${text(title, 375, 272, title.length > 12 ? 32 : 44, '#2B2B2B')}
    ${lines.map((line, at) => text(line, 96, 390 + at * 66, 24, '#4A4A4A', { anchor: 'start', weight: 400 })).join('')}
    <circle cx="570" cy="830" r="72" fill="none" stroke="#D9342B" stroke-width="6" opacity=".7"/>${text('演示专用章', 570, 840, 24, '#D9342B')}${sample(375, 620, 150)}`,
  )
}

const FEES = [
  ['商城店铺', '1000元', '5%'],
  ['自云仓店铺', '2000元', '4%'],
  ['外卖店铺', '500元', '6%'],
  ['同城服务店铺', '500元', '5%'],
  ['短视频带货', '0元', '佣金的10%'],
  ['二手车信息', '1000元', '按条计费'],
]

const columns = [190, 415, 610]
const row = (cells: string[], y: number, weight: 400 | 700) =>
  cells.map((cell, at) => text(cell, columns[at]!, y, 27, '#333', { weight })).join('')

const fees = picture(
  750,
  1080,
  `<rect width="750" height="1080" fill="#FFF0F3"/><rect width="750" height="220" fill="#FE113C"/>${text('平台收费标准', 375, 118, 56, '#fff', { spacing: 6 })}${text('演示数据，以实际签约为准', 375, 172, 25, '#fff', { weight: 400 })}
  <rect x="40" y="260" width="670" height="650" rx="20" fill="#fff"/><path d="M40 346v-66a20 20 0 0 1 20-20h630a20 20 0 0 1 20 20v66Z" fill="#FFE1E7"/>
  ${row(['经营类型', '保证金', '技术服务费'], 314, 700)}${FEES.map((cells, at) => row(cells, 412 + at * 92, 400)).join('')}
  ${FEES.slice(1)
    .map((_, at) => `<path d="M70 ${448 + at * 92}h610" stroke="#F0F0F0" stroke-width="2"/>`)
    .join('')}
  ${text('保证金在退店后按规则退还，技术服务费按成交金额收取。', 375, 970, 24, '#666', { weight: 400 })}${text('支付通道费由支付机构收取。', 375, 1012, 24, '#666', { weight: 400 })}`,
)

export const documentDrawings: Table = {
  'static/demo/documents/fees.png': fees,
  ...Object.fromEntries(LICENCES.map((lines, at) => [`static/demo/documents/licence-${at + 1}.png`, licence(lines)])),
}
