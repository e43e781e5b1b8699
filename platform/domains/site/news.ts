import type { InformationArticle } from '@/api/articles'
import { demoPictures } from '../../demoPictures'
import type { Platform } from '../../platform'
import { table } from '../../records'
import { ok, rows } from '../../replies'
import { formatTime } from '../../times'

interface News {
  id: number
  title: string
  /** HTML. */
  content: string
  picture: string
  reads: number
  createdAt: number
}

const { goods, dishes, services, cars, houses } = demoPictures

/** Title, lead (HTML) and picture of each article, newest first. */
const texts: [title: string, lead: string, picture?: string][] = [
  ['换季收纳指南：把衣柜腾出三分之一', '先把一年没穿过的衣物拿出来，再按“常穿、换季、纪念”分三类放回，柜子立刻宽敞。', goods.women[3]],
  ['第一次开网店，先想清楚这五件事', '货源、定价、运费、售后和客服时间，开店前写在一张纸上，比上架一百件商品更重要。', houses[13]],
  ['春茶上市，怎样看懂产地和等级', '看包装上的产品标准号和采摘日期，再看干茶的匀整度，最后才是价格。', goods.drinks[5]],
  ['外卖小票上的“预计送达”是怎么算出来的', '出餐时间、距离和天气都会影响预计时间，高峰时段下单不妨选择预约配送。', dishes[4]],
  ['平台升级售后流程：退款进度一目了然', '申请提交后，每一步的处理人和截止时间都会显示在售后详情里。'],
  ['Heskar投资海外上市说明会开始报名', '准备在海外上市的企业可以<a href="/pagesA/signUp/index">在线报名</a>，每家企业可携多位嘉宾参会。'],
  ['二手车看车清单：先看这十个地方', '从车架号、出险记录到轮胎日期，按顺序检查，半小时就能对车况有数。', cars[5]],
  ['租房前问房东的八个问题', '水电怎么算、能不能养宠物、提前退租怎么办，问清楚再签字。', houses[2]],
  ['降噪耳机怎么选：通勤、办公和运动各有侧重', '通勤看降噪深度，办公看通话质量，运动看佩戴稳定和防水等级。', goods.phones[3]],
  ['小家电保养：三分钟除水垢', '水壶和咖啡机每月用柠檬酸煮一次，既省电又延长寿命。', goods.appliances[13]],
  ['短视频带货新规解读', '商品信息要和详情页一致，功效描述要有依据，直播回放至少保存三年。'],
  ['周末去哪儿：同城亲子活动精选', '手工、自然课和小剧场，提前一天在生活服务里预约，多数可以免费改期。', goods.kids[3]],
  ['水果怎么挑最甜', '看果蒂、掂重量、闻香气，三步就够，不必迷信个头。', goods.fresh[0]],
  ['跑鞋多久该换一双', '一双跑鞋的寿命大约是六百公里，鞋底磨平或侧面起皱就该换了。', goods.shoes[0]],
  ['识别仿冒客服：记住这三条', '官方客服不会索要验证码，不会让你转账，也不会让你下载其他软件。'],
  ['厨房新手的第一套锅具', '一口炒锅、一口汤锅和一口小奶锅，就能做出大部分家常菜。', goods.kitchen[0]],
  ['宠物换粮要分七天', '新粮从四分之一开始慢慢加，肠胃敏感的猫狗可以延长到十天。', goods.pets[4]],
  ['自云仓发货提速，多地当日达', '仓库增加了夜间班次，下午四点前的订单当天出库。', services[11]],
  ['护肤成分表怎么读', '成分按含量从高到低排列，前五位基本决定了一瓶面霜的效果。', goods.beauty[2]],
  ['家庭药箱该放什么', '退热、外伤、肠胃和过敏四类常备药，每半年检查一次有效期。', demoPictures.medicine[7]],
  ['露营装备租还是买', '一年去不到三次，租更划算；常去的人先买睡袋和灯。', goods.sports[9]],
  ['儿童玩具的安全标志', '认准强制性产品认证标志和适用年龄，小零件玩具不要给三岁以下的孩子。', goods.kids[0]],
  ['一本书的旅行：旧书交换正在流行', '在同城发布想换的书名，周末约在书店见面，书和朋友都有了。', goods.books[0]],
  ['冬季用电安全提醒', '取暖器离开窗帘一米以上，插线板不要串联，人走断电。'],
  ['平台服务热线延长至晚上十点', '遇到订单、配送和账号问题，可以在“官方客服”里找到我们。'],
]

const DAY = 24 * 3600_000

const news = table<News>('news', ({ schedule }) =>
  texts.map(([title, lead, picture = ''], at) => ({
    title,
    picture,
    content: [
      `<p><strong>${lead}</strong></p>`,
      picture && `<p><img src="${picture}" alt=""></p>`,
      '<h3>小编的话</h3><p>以上内容由Orvane编辑部整理，仅供参考。您也可以在“动态”里分享自己的经验，和更多人交流。</p>',
    ].join(''),
    reads: (at * 7919) % 5200,
    createdAt: schedule.now() - at * DAY - 3600_000,
  })),
)

const toArticle = ({ id, title, picture, reads, createdAt }: News): InformationArticle => ({
  id,
  cover: title,
  img: picture,
  viewNum: reads,
  createTime: formatTime(createdAt),
})

/** The platform's news. Opening an article counts as a view. */
export function serveNewsArticles({ api, db }: Platform) {
  api.post('/article/information/list/:pageNum/:pageSize', 'anyone', ({ text, number, ...page }) => {
    const found = db(news).list(({ title }) => title.includes(text('cover')))
    found.sort((a, b) => (number('view') === 1 ? b.reads - a.reads : b.createdAt - a.createdAt))
    return rows(found, page, toArticle)
  })

  api.get('/article/information/:id', 'anyone', ({ text }) => {
    const article = db(news).need(text('id'), '文章不存在')
    article.reads += 1
    return ok({ ...toArticle(article), content: article.content })
  })
}
