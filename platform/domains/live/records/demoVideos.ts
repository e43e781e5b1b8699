/*
 * Supplies the seed content for the demo videos: a hand-written list of videos, and the comment
 * threads that appear under them. `videos.ts` turns each list entry into a record and then asks
 * `demoCommentsOn` for the threads of that entry's clip. Position in the list carries meaning,
 * because the entry at index n is looked up again as the video with id n + 1, and its release
 * time, place and counts are computed from the same index. Inserting or moving an entry therefore
 * changes the demo data of those after it. The comment texts are kept as plain multi-line strings
 * and parsed on every call, so no state is shared between calls.
 */
import { demoUser } from '../../people/records'
import type { ShortVideoClip } from './clips'

/**
 * What has to be written by hand for a demo video; `videos.ts` fills in the other columns. A
 * missing `description` becomes an empty string there. `goods` is matched against the names of
 * products with status 1, and the first hit is linked; with no word or no hit the video gets
 * product id 0.
 */
interface DemoVideo {
  title: string
  description?: string
  /**
   * Selects the film and cover through `clipFiles`, and also the comment texts, so several videos
   * may share a clip. The union type makes an unknown clip name a compile error.
   */
  clip: ShortVideoClip
  /**
   * The user id of the author. This user is left out of the commenters on the video and writes the
   * answers to them instead.
   */
  by: number
  /** 1 food, 2 travel, 3 pets, 4 life, 5 sports, 6 goods. */
  classId: 1 | 2 | 3 | 4 | 5 | 6
  /** A word from the name of the recommended goods. */
  goods?: string
  /**
   * Left out means 0, visible to everyone. A video with 1 is for its author alone and gets no demo
   * comments, unless it is the first in the list, whose comment count is fixed.
   */
  watchPermi?: 0 | 1 | 2 | 3
}

/**
 * These two ids come from the people records, so the entries below follow if they change. The
 * other authors are written as literal ids.
 */
const { seller, buyer } = demoUser

/** The newest first. */
export const demoVideos: DemoVideo[] = [
  {
    title: '十分钟学会番茄牛腩',
    description: '番茄去皮，牛腩焯水，剩下的交给时间。',
    clip: 'cooking',
    by: seller,
    classId: 1,
    goods: '锅',
  },
  { title: '日落时分的西湖', description: '船慢慢摇，风慢慢吹。', clip: 'lake', by: 8, classId: 2 },
  { title: '毛线球的一百种玩法', description: '它一种也不嫌多。', clip: 'cat', by: 6, classId: 3, goods: '猫' },
  { title: '花是自己开的', description: '我只负责每天看它。', clip: 'garden', by: 9, classId: 4 },
  { title: '三分球挑战', description: '投进十个才回家。', clip: 'basketball', by: 5, classId: 5, goods: '篮球' },
  { title: '这支口红，黄皮闭眼入', description: '自然光试色，不加滤镜。', clip: 'makeup', by: 12, classId: 6, goods: '口红' },
  { title: '一壶茶的下午', description: '水开了，先温杯。', clip: 'tea', by: 10, classId: 1, goods: '茶' },
  { title: '坐慢火车去看向日葵', clip: 'train', by: 8, classId: 2 },
  { title: '海边遛狗日记', description: '它比我更喜欢大海。', clip: 'beach', by: 13, classId: 3 },
  { title: '今晚的舞会，你来吗', clip: 'dancing', by: 11, classId: 4 },
  { title: '周末爬山打卡', description: '八公里，爬升四百米，新手友好。', clip: 'hiking', by: buyer, classId: 5, goods: '背包' },
  { title: '桌面好物开箱', description: '一根线都看不见的桌面。', clip: 'gadgets', by: 4, classId: 6, goods: '耳机' },
  { title: '一个人也要好好吃饭', description: '冰箱里有什么，就煮什么。', clip: 'cooking', by: 4, classId: 1 },
  { title: '雪后的小镇', description: '屋顶、雪人和热可可。', clip: 'snow', by: 7, classId: 2 },
  { title: '海洋馆里的慢时光', description: '海龟游过来的时候，大家都安静了。', clip: 'aquarium', by: 6, classId: 3 },
  { title: '跨年烟花，许个愿吧', clip: 'fireworks', by: 9, classId: 4 },
  { title: '骑行通勤第三十天', description: '比地铁快五分钟。', clip: 'cycling', by: 5, classId: 5 },
  { title: '无线耳机横评', description: '三副耳机，一周通勤，结论在最后。', clip: 'gadgets', by: 12, classId: 6, goods: '耳机' },
  { title: '冬天就要喝热汤', clip: 'cooking', by: 12, classId: 1 },
  { title: '气球节的清晨', description: '四点起床，值得。', clip: 'balloons', by: 13, classId: 2 },
  { title: '猫为什么总在你加班时捣乱', clip: 'cat', by: 11, classId: 3 },
  { title: '城市入睡以后', description: '末班出租车和还亮着的窗。', clip: 'night', by: 5, classId: 4 },
  { title: '跟我跳五分钟，出汗了吗', clip: 'dancing', by: 11, classId: 5 },
  { title: '店里新到的茶具，实拍', description: '点左下角就能看到。', clip: 'tea', by: seller, classId: 6, goods: '茶' },
  { title: '春天第一杯龙井', clip: 'tea', by: 9, classId: 1, goods: '龙井' },
  { title: '穿城骑行，第二天', description: '逆风，但是树荫很多。', clip: 'cycling', by: 5, classId: 2 },
  { title: '小狗第一次看见海浪', clip: 'beach', by: 6, classId: 3 },
  { title: '给关注我的你：幕后花絮', description: '只给粉丝看。', clip: 'makeup', by: seller, classId: 4, watchPermi: 2 },
  { title: '上篮的三个细节', description: '起跳脚、眼睛、手腕。', clip: 'basketball', by: 7, classId: 5 },
  { title: '露营装备清单', description: '带多了的和忘带的，都写在这里。', clip: 'hiking', by: 8, classId: 6, goods: '帐篷' },
  { title: '深夜食堂：番茄火锅', clip: 'cooking', by: 10, classId: 1 },
  { title: '夜游老城', description: '灯一亮，城就年轻了。', clip: 'night', by: 13, classId: 2 },
  { title: '鱼缸造景第一课', clip: 'aquarium', by: 10, classId: 3 },
  { title: '阳台小花园的一周', clip: 'garden', by: 7, classId: 4, goods: '绿植' },
  { title: '雪地徒步怎么穿', description: '三层就够：排汗、保暖、防风。', clip: 'snow', by: 4, classId: 5 },
  { title: '五分钟通勤妆', description: '四样东西，一个镜子。', clip: 'makeup', by: 9, classId: 6, goods: '口红' },
  { title: '外婆的茶点', clip: 'tea', by: 6, classId: 1 },
  { title: '追日落的人', description: '今天追到了。', clip: 'lake', by: 4, classId: 2 },
  { title: '猫和毛线球的和平协议', clip: 'cat', by: 6, classId: 3 },
  { title: '放飞一百只气球', description: '都是可降解的，放心。', clip: 'balloons', by: 12, classId: 4 },
  { title: '五公里，今天也走完了', clip: 'hiking', by: 10, classId: 5, goods: '跑鞋' },
  { title: '旧手机还能这样用', clip: 'gadgets', by: 7, classId: 6 },
  { title: '汤底的秘密', description: '小火，耐心，不要掀盖。', clip: 'cooking', by: seller, classId: 1 },
  { title: '绿皮火车上的一天', clip: 'train', by: 11, classId: 2 },
  { title: '海龟先生每天都在散步', clip: 'aquarium', by: 13, classId: 3 },
  { title: '烟花落下的声音', clip: 'fireworks', by: 8, classId: 4 },
  { title: '自己的练习记录', clip: 'basketball', by: buyer, classId: 5, watchPermi: 1 },
  { title: '骑行头盔怎么选', description: '先看尺寸，再看认证。', clip: 'cycling', by: 5, classId: 6 },
  { title: '雪天煮茶', clip: 'snow', by: 10, classId: 1 },
  { title: '湖边的一小时', description: '什么也不做，也很好。', clip: 'lake', by: 9, classId: 2 },
  { title: '遛狗遇见好天气', clip: 'beach', by: 12, classId: 3 },
  { title: '朋友们的小聚会', description: '互相关注的朋友才看得到。', clip: 'fireworks', by: buyer, classId: 4, watchPermi: 3 },
  { title: '零基础学摇摆舞', clip: 'dancing', by: 11, classId: 5 },
  { title: '送给妈妈的护肤礼盒', clip: 'makeup', by: 4, classId: 6 },
  { title: '摘两朵花，回去泡茶', clip: 'garden', by: 7, classId: 1 },
  { title: '跟着气球去旅行', clip: 'balloons', by: 8, classId: 2 },
  { title: '喵星人的午后', clip: 'cat', by: 9, classId: 3 },
  { title: '窗外的城市', clip: 'night', by: 10, classId: 4 },
  { title: '晨骑二十公里', clip: 'cycling', by: 5, classId: 5 },
  { title: '智能手表用了半年', description: '说说真实感受。', clip: 'gadgets', by: 13, classId: 6, goods: '手表' },
]

/** Comments and the authors' replies, separated by "|", for each clip. */
const clipComments: Record<ShortVideoClip, string> = {
  cooking: `
看饿了，今晚就做！|做好了记得回来交作业～
火候怎么掌握？|大火烧开，小火慢炖一小时就好。
番茄要不要去皮？|去皮口感更好，开水烫一下就能撕掉。
肉用哪个部位？|牛腩或者牛腱，都耐炖。
没有胡萝卜可以吗？|可以，换成土豆也好吃。
隔着屏幕闻到香味了|我家楼道也闻到了。
大蒜要先爆香吗？|要，油温别太高。
盐什么时候放？|出锅前十分钟，肉更嫩。
用高压锅行不行？|行，二十分钟就够。
照着做了，家里人光盘|太有成就感了！
水一次加够还是分次？|一次加够热水，中途别添凉水。
第二天热一热更好吃|对，味道都进去了。
减脂期能吃吗？|少放油，多放番茄。
配米饭还是配馒头？|我选米饭，拌汤汁。
冬天就靠这一锅|喝完浑身都暖和。
调料只有这些？|就这些，别的交给番茄。
已经炖上了，等着开锅|记得关小火。
颜色真好看|番茄多炒一会儿就出红油。
剩下的汤能煮面吗？|能，比第一顿还香。
给爸妈也发了一份|替我问他们好。`,
  lake: `
几点去人最少？|早上六点，湖是你一个人的。
船是自己划的吗？|有船工，坐着看就好。
这晚霞没调色吧？|没有，就是这个颜色。
心一下子静下来了|我也是。
岸边有地方坐吗？|有长椅，早点去占。`,
  hiking: `
这条路线收藏了！|周末人多，早点出发。
新手能走吗？|能，慢慢走，带够水。
鞋子有讲究吗？|防滑、合脚就行。
空气看着就好|松树林里特别好闻。
带多少水合适？|一个人一升半。`,
  cat: `
它也太可爱了吧|它知道。
几岁了？|两岁，心态像两个月。
毛线球还好吗？|已经是第三个了。
我家那只也这样|它们是不是开过会。
笑到同事都看我|请同事一起看。`,
  beach: `
狗狗笑得好开心|它一看见海就这样。
海边让遛狗吗？|这一段可以，记得牵绳、带好袋子。
水凉不凉？|中午刚好，傍晚有点凉。
回家要洗澡吧？|一定要，沙子能洗出半桶。
好想去海边|说走就走。`,
  night: `
这座城市晚上真好看|所以我舍不得睡。
这么晚还打得到车？|打得到，整晚都有。
加班到现在，刚好刷到|辛苦了，早点回家。
月亮好圆|特意等的这一天。
路上车少吗？|过了十一点就少了。`,
  dancing: `
零基础能学会吗？|能，先跟着拍子走。
裙子好好看|转起来更好看。
跟着跳了三遍，出汗了|这就对了。
镜面球是哪里的？|舞蹈教室的，每周都开灯。
手的动作能讲慢一点吗？|好，下次分解着跳。`,
  basketball: `
这个弧线漂亮|练了好久。
一天投多少个？|两百个，投完才走。
手腕怎么发力？|最后才压，别甩胳膊。
球场在哪儿？|小区旁边，晚上有灯。
周末约一场？|下午三点，来！`,
  tea: `
这是什么茶？|绿茶，清明前采的。
水温多少合适？|八十度左右，别用滚水。
听倒水的声音就很放松|戴耳机更好。
杯子好漂亮|白瓷的，显茶色。
一壶能泡几次？|三次，第二次最香。`,
  train: `
向日葵什么时候开？|七月最好看。
这趟车还在开吗？|每天一班，很慢。
小时候坐过，好怀念|声音还是那个声音。
靠哪边坐能看到花？|两边都是花田。
车上有吃的吗？|自己带，边吃边看。`,
  fireworks: `
许愿了！|一定会实现。
声音大吗？|大，记得捂住小朋友的耳朵。
要提前多久去占位置？|一个小时，带张垫子。
看哭了|抱抱。
最后那一下太美了|等的就是它。`,
  balloons: `
绿色那只好可爱|它飞得最高。
能飞多高？|一会儿就看不见了。
天空好蓝|那天运气真好。
小朋友看了五遍|替我问他好。
一共多少只？|数到一百就乱了。`,
  aquarium: `
海龟游得好慢，好治愈|它从来不着急。
蓝色那条是什么鱼？|热带鱼，名字我也在查。
水怎么保持这么清？|过滤一直开着，每周换一点水。
河豚会鼓起来吗？|今天没有，它心情很好。
章鱼在哪儿？|再看一遍，它从右边游过来。`,
  snow: `
雪人是谁堆的？|邻居家的孩子，堆了一上午。
零下几度？|零下三度，出太阳就很舒服。
南方人羡慕了|冬天来玩。
路滑吗？|滑，鞋底一定要防滑。
房子像画里的一样|下雪的时候最像。`,
  garden: `
花开得真好|浇水、晒太阳，别的不用管。
多久浇一次水？|土干了再浇，别天天浇。
还有蜜蜂来！|每天准时上班。
阳台上能种吗？|能，有半天太阳就行。
新手种什么好？|向日葵，几乎不用管。`,
  makeup: `
这支是什么色号？|偏红一点的那支，盒底有写。
黄皮能涂吗？|我就是黄皮，放心。
先护肤还是先上妆？|先护肤，等五分钟再上妆。
敏感肌可以用吗？|先在耳后试一天。
颜色好温柔|自然光下更好看。`,
  gadgets: `
续航怎么样？|我用下来一天一充。
耳机戴久了疼吗？|两小时没问题，再久歇一会儿。
手表能回消息吗？|能，短句子够用了。
手机贴膜了吗？|没贴，有点大胆。
机器人是干什么的？|摆着好看，还会报时。`,
  cycling: `
头盔一定要戴|对，安全第一。
骑得快吗？|不追求速度，看看风景。
新手能骑这么远吗？|从五公里开始，慢慢加。
这条路车多吗？|有自行车道，很放心。
我也想骑车上班|先从一周两天开始。`,
}

/** Comments that fit every clip. */
const generalComments = `
已经推荐给朋友了|太感谢了！
更新太慢啦|这周补上两条。
配乐叫什么名字？|是朋友写的，还没有名字。
拍得真好，用什么拍的？|就是手机，支架很重要。
又看了一遍|那我多拍一点。
每天就等你更新|明天见！`

/**
 * One line of the texts above: what a viewer writes, then the author's reply to it.
 */
type DemoComment = [words: string, answer: string]

/**
 * The trim matters: each text begins with a line break after its backtick, which would otherwise
 * produce an empty first comment without an answer. The cast checks nothing, so every line needs
 * exactly one "|". Without it the answer would be undefined, and anything after a second one would
 * be ignored by callers that unpack two values.
 */
const readComments = (lines: string) =>
  lines
    .trim()
    .split('\n')
    .map((line) => line.split('|') as DemoComment)

/** Videos with the same clip start with different comments. */
export const demoCommentsOn = (clip: ShortVideoClip, shift: number): DemoComment[] =>
  [clipComments[clip], generalComments].flatMap((lines) => {
    // The clip's own lines and the general ones are rotated separately, so the specific comments
    // come first whatever the shift. Callers that take only the first few see general comments
    // once the clip's own are used up: the first video takes 26, which is all 20 cooking lines and
    // the 6 general ones.
    const list = readComments(lines)
    // The remainder keeps the start inside the list for large shifts. Video 13 passes 12, which
    // starts the 20 cooking lines at index 12 but the 6 general lines at 0. The length is at least
    // 1, since splitting even an empty text yields one entry.
    const start = shift % list.length
    // Moves the lines before the start to the end, so none is lost or repeated. With five lines
    // and a shift of 7 the start is 2, and the order becomes 2, 3, 4, 0, 1.
    return [...list.slice(start), ...list.slice(0, start)]
  })
