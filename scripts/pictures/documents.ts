/*
 * Draws the demo paperwork as SVG pictures: seven licences, a fee table and the papers merchants
 * attach. Layout functions turn a title and its lines into markup and stamp a watermark over it;
 * the fee table is laid out by hand. The drawing happens once, when the module loads, and ends in
 * one table keyed by output path.
 */
import { demoPictures } from '../../platform/demoPictures'
import { glyph, picture, text, type Drawings } from './draw'

/** The licences and the fee schedule that the platform's file server offers. Nobody can mistake them for real ones. */
const LICENCES = [
  ['网络经营文化许可证', '经营范围　利用信息网络经营演出剧（节）目、表演'],
  ['仅销售预包装食品经营者备案信息采集表', '备案项目　仅销售预包装食品'],
  ['互联网药品信息服务资格证书', '服务性质　非经营性'],
  ['网络食品交易主体备案凭证', '备案类型　网络食品交易第三方平台提供者'],
  ['仅销售预包装食品经营者备案信息变更表', '变更事项　经营场所'],
  ['中华人民共和国增值电信业务经营许可证', '业务种类　信息服务业务'],
  ['营业执照', '经营范围　互联网信息服务、日用百货销售'],
]

/**
 * The text is centred on the same point it turns about, so the watermark stays where the caller
 * puts it. Callers add it last: SVG paints in order, and at 14% opacity the lines beneath stay
 * legible.
 */
const sample = (x: number, y: number, size: number) =>
  `<g opacity=".14" transform="rotate(-28 ${x} ${y})">${text('演示样本', x, y, size, '#D9342B', { spacing: 24 })}</g>`

const licence = ([title = '', matter = '']: string[]) => {
  // Baselines start at 390 and step by 66, so these six end at 720, above the seal, which begins
  // near 758. A seventh, at 786, would run level with it.
  const lines = [
    '企业名称　Orvane演示企业',
    '法定代表人　演示人员',
    '住　　所　演示市样本路1号',
    matter,
    '有效期限　长期',
    '编　　号　SAMPLE-0000-0000',
  ]
  // A full-width character is about as wide as its font size: the 18-character titles would need
  // 792 units at size 44, more than the page's 750, but take 576 at 32.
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

/**
 * Centres of the three fee columns, matched to cells by index; a fourth cell would find no x here.
 */
const columns = [190, 415, 610]
const row = (cells: string[], y: number, weight: 400 | 700) =>
  cells.map((cell, at) => text(cell, columns[at]!, y, 27, '#333', { weight })).join('')

/**
 * Row baselines run from 412 to 872 in a card that ends at 910, so a seventh fee needs a taller
 * card and lower notes. Skipping one entry gives five dividers for six rows, each 36 below a
 * baseline.
 */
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

/** Documents that merchants attach to their applications. */
const papers: Record<keyof typeof demoPictures.papers, [title: string, ...lines: string[]]> = {
  lease: ['房屋租赁合同', '出租方　演示物业公司', '承租方　演示商户', '房　　屋　演示市样本路1号底商', '租　　期　五年，每年可续'],
  food: [
    '食品经营许可证',
    '经营者名称　演示商户',
    '经营场所　演示市样本路1号',
    '主体业态　餐饮服务经营者',
    '经营项目　热食类、冷食类、自制饮品',
  ],
  medicine: [
    '药品经营许可证',
    '企业名称　演示大药房',
    '注册地址　演示市样本路1号',
    '经营方式　零售',
    '经营范围　处方药、非处方药、医疗器械',
  ],
  bankAccount: ['开户许可证', '存款人　演示商户', '开户银行　演示银行样本支行', '账户性质　基本存款账户', '账　　号　SAMPLE-0000-0000'],
  property: ['不动产权证书', '权利人　演示商户', '坐　　落　演示市样本路1号', '用　　途　仓储', '面　　积　以登记簿为准'],
}

const paper = ([title, ...lines]: [string, ...string[]]) =>
  picture(
    900,
    640,
    `<rect width="900" height="640" fill="#EFE9DC"/><rect x="30" y="24" width="840" height="592" fill="#FFFEFA" stroke="#B9AF98" stroke-width="3"/>
    ${text(title, 450, 136, 54, '#2B2B2B', { spacing: 12 })}<path d="M110 170h680" stroke="#B9AF98" stroke-width="3"/>
    ${lines.map((line, at) => text(line, 110, 246 + at * 62, 29, '#4A4A4A', { anchor: 'start', weight: 400 })).join('')}
    <circle cx="740" cy="500" r="66" fill="none" stroke="#D9342B" stroke-width="6" opacity=".7"/>${text('演示专用章', 740, 509, 22, '#D9342B')}${sample(450, 400, 130)}`,
  )

/**
 * Licence files are numbered from 1 in list order, so reordering that list changes which picture a
 * path shows. Paper addresses lose their first character, which must be a slash for the key to be
 * relative like the others.
 */
export const documentDrawings: Drawings = {
  ...Object.fromEntries(
    Object.entries(papers).map(([name, lines]) => [demoPictures.papers[name as keyof typeof papers].slice(1), paper(lines)]),
  ),
  'static/demo/documents/fees.png': fees,
  ...Object.fromEntries(LICENCES.map((lines, at) => [`static/demo/documents/licence-${at + 1}.png`, licence(lines)])),
}
