import { demoUser } from '../../people/records'
import type { ShortVideoClip } from './clips'

interface DemoVideo {
  title: string
  description?: string
  clip: ShortVideoClip
  by: number
  /** 1 food, 2 travel, 3 pets, 4 life, 5 sports, 6 goods. */
  classId: 1 | 2 | 3 | 4 | 5 | 6
  /** A word of the name of what the video recommends. */
  goods?: string
  watchPermi?: 0 | 1 | 2 | 3
}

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
  { title: '坐热气球看日出', description: '四点起床，值得。', clip: 'balloons', by: 13, classId: 2 },
  { title: '猫为什么总在你加班时捣乱', clip: 'cat', by: 11, classId: 3 },
  { title: '城市入睡以后', description: '末班出租车和还亮着的窗。', clip: 'night', by: 5, classId: 4 },
  { title: '跟我跳五分钟，出汗了吗', clip: 'dancing', by: 11, classId: 5 },
  { title: '店里新到的茶具，实拍', description: '点左下角就能看到。', clip: 'tea', by: seller, classId: 6, goods: '茶' },
  { title: '春天第一杯龙井', clip: 'tea', by: 9, classId: 1, goods: '龙井' },
  { title: '环岛骑行，第二天', description: '逆风，但是海很蓝。', clip: 'cycling', by: 5, classId: 2 },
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
  { title: '两只猫的和平协议', clip: 'cat', by: 6, classId: 3 },
  { title: '放飞一百只气球', description: '都是可降解的，放心。', clip: 'balloons', by: 12, classId: 4 },
  { title: '五公里，今天也跑完了', clip: 'hiking', by: 10, classId: 5, goods: '跑鞋' },
  { title: '旧手机还能这样用', clip: 'gadgets', by: 7, classId: 6 },
  { title: '汤底的秘密', description: '小火，耐心，不要掀盖。', clip: 'cooking', by: seller, classId: 1 },
  { title: '绿皮火车上的一天', clip: 'train', by: 11, classId: 2 },
  { title: '海龟先生每天都在散步', clip: 'aquarium', by: 13, classId: 3 },
  { title: '烟花落下的声音', clip: 'fireworks', by: 8, classId: 4 },
  { title: '自己的练习记录', clip: 'basketball', by: buyer, classId: 5, watchPermi: 1 },
  { title: '骑行头盔怎么选', description: '先看尺寸，再看认证。', clip: 'cycling', by: 5, classId: 6 },
  { title: '雪天煮茶', clip: 'snow', by: 10, classId: 1 },
  { title: '湖边的一小时', description: '什么也不做，也很好。', clip: 'lake', by: 9, classId: 2 },
  { title: '遛狗遇见晚霞', clip: 'beach', by: 12, classId: 3 },
  { title: '朋友们的小聚会', description: '互相关注的朋友才看得到。', clip: 'fireworks', by: buyer, classId: 4, watchPermi: 3 },
  { title: '零基础学摇摆舞', clip: 'dancing', by: 11, classId: 5 },
  { title: '送给妈妈的护肤礼盒', clip: 'makeup', by: 4, classId: 6 },
  { title: '院子里的第一顿早餐', clip: 'garden', by: 7, classId: 1 },
  { title: '飞过花海', clip: 'balloons', by: 8, classId: 2 },
  { title: '喵星人的午后', clip: 'cat', by: 9, classId: 3 },
  { title: '窗外的城市', clip: 'night', by: 10, classId: 4 },
  { title: '夜骑二十公里', clip: 'cycling', by: 5, classId: 5 },
  { title: '智能手表用了半年', description: '说说真实感受。', clip: 'gadgets', by: 13, classId: 6, goods: '手表' },
]

/** What people write below videos, and what the authors answer. */
export const demoRemarks: [question: string, answer: string][] = [
  ['看饿了，今晚就做！', '做好了记得回来交作业～'],
  ['这是在哪里拍的？', '定位在视频里，周末人不多。'],
  ['好治愈，看了三遍', '那我多拍一点。'],
  ['配乐叫什么名字？', '是朋友写的，还没有名字。'],
  ['火候怎么掌握？', '小火慢炖一小时就好。'],
  ['求链接', '左下角就是。'],
  ['新手能学会吗？', '能，慢慢来。'],
  ['已经推荐给朋友了', '太感谢了！'],
  ['光线真好', '早上八点，窗边。'],
  ['更新太慢啦', '这周补上两条。'],
  ['笑到同事都看我', '请同事一起看。'],
]
