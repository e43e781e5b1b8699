// The demo shops and their services. scripts/pictures/life.ts draws the pictures from the same lines.

/**
 * A line without a price starts a group. The others hold the name, the price, the place ("door" or "shop"), what the customer
 * gets, and what the picture shows.
 */
const menus = {
  housekeeping: `
居家保洁
日常保洁2小时 99 door 2小时·1人 broom+bubbles
日常保洁4小时 188 door 4小时·1人 bucket+broom
开荒保洁 399 door 90平米内·2人 sponge+window
擦玻璃 129 door 2小时·1人 window+droplet
深度清洁
厨房深度清洁 238 door 单间·1人 ph:oven~20+sponge
卫生间除垢 158 door 单间·1人 toilet+bubbles
床褥除螨 148 door 两张床垫·1人 bed+bubbles
沙发清洗 198 door 三人位以内·1人 couch-and-lamp+sponge
家电清洗
空调清洗 89 door 挂机1台·1人 ph:fan~190+droplet
油烟机拆洗 168 door 1台·1人 ph:oven~205+bubbles
洗衣机清洗 118 door 1台·1人 ph:washing-machine~205+bubbles
到店洗护
球鞋精洗 39 shop 1双 running-shoe+bubbles
羽绒服干洗 59 shop 1件 coat+bubbles`,
  laundry: `
衣物
衬衫洗熨 19 shop 1件 t-shirt+bubbles
西服干洗 58 shop 1套 necktie+bubbles
大衣干洗 78 shop 1件 coat~40+sponge
连衣裙洗护 49 shop 1件 dress+bubbles
鞋包
皮鞋护理 45 shop 1双 mans-shoe+sponge
包包清洁 128 shop 1只 handbag+sponge
家纺
被子清洗 69 shop 1床 bed~90+bubbles
窗帘拆洗 139 door 10平米内·1人 window~60+bubbles`,
  repair: `
水电维修
水管漏水维修 79 door 含上门·1人 ph:pipe-wrench~20+droplet
马桶疏通 99 door 含上门·1人 toilet+plunger
换灯具 69 door 两盏以内·1人 light-bulb+screwdriver
电路检修 109 door 含上门·1人 electric-plug+light-bulb
安装
挂电视 129 door 65寸以内·1人 television+hammer-and-wrench
组装家具 159 door 1件·1人 chair+nut-and-bolt
墙面
墙面补漆 239 door 5平米内·1人 ph:paint-roller~30+ladder
防水补漏 369 door 卫生间·2人 droplet+hammer-and-wrench`,
  lock: `
开锁换锁
上门开锁 120 door 普通门锁·1人 locked-with-key+door
更换锁芯 198 door C级锁芯·1人 key+nut-and-bolt
安装智能锁 260 door 不含锁·1人 door+mobile-phone
汽车开锁 280 door 普通轿车·1人 automobile+key
配钥匙
配普通钥匙 10 shop 1把 key
配车钥匙 168 shop 1把 old-key+automobile`,
  moving: `
搬家
小面包搬家 198 door 10公里内·1人 minibus+package
厢式货车搬家 388 door 10公里内·2人 delivery-truck+package
精品搬家 899 door 含打包·3人 delivery-truck~120+couch-and-lamp
钢琴搬运 420 door 立式·3人 musical-keyboard+delivery-truck
打包
整理打包2小时 169 door 2小时·1人 package+scissors
同城跑腿
代取代送 25 door 5公里内·1人 motor-scooter+package
代办排队 39 door 1小时·1人 watch+person-walking`,
  hair: `
剪发
男士剪发 48 shop 洗剪吹 person-getting-haircut+scissors
女士剪发 78 shop 洗剪吹 woman-getting-haircut+scissors
儿童剪发 38 shop 12岁以下 child+scissors
烫染
精致染发 268 shop 不限长短 hair-pick+artist-palette
冷烫 328 shop 含护理 ph:hair-dryer~340+hair-pick
护理
头皮护理 128 shop 60分钟 lotion-bottle+hair-pick
新娘盘发 399 door 含试妆·1人 woman-with-veil+hibiscus`,
  nails: `
美甲
单色美甲 88 shop 含修手 nail-polish
法式美甲 138 shop 含修手 nail-polish~140+sparkles
手绘美甲 198 shop 十指 nail-polish~220+artist-palette
美睫
自然款嫁接睫毛 158 shop 60分钟 eye+sparkles
美容
补水护理 168 shop 60分钟 lotion-bottle~120+droplet
日常妆造 199 door 60分钟·1人 lipstick+mirror`,
  massage: `
推拿
肩颈推拿 128 shop 45分钟 person-getting-massage+candle
全身推拿 198 shop 60分钟 man-getting-massage+herb
中式足疗 108 shop 60分钟 foot+herb
理疗
艾灸 138 shop 45分钟 herb+fire
拔罐刮痧 98 shop 40分钟 amphora+fire
上门
上门推拿 258 door 60分钟·1人 woman-getting-massage+house
产后舒缓 328 door 60分钟·1人 lotus+baby`,
  photo: `
写真
个人写真 399 shop 2套造型 camera+person
情侣写真 599 shop 3套造型 camera-with-flash+two-hearts
证件照 39 shop 含精修 identification-card+camera
儿童
宝宝百日照 499 shop 3套造型 baby+camera
上门拍摄
家庭纪实 688 door 2小时·1人 camera~140+house
活动跟拍 880 door 4小时·1人 video-camera+balloon
商品拍摄 260 shop 10张 camera-with-flash~200+shopping-bags`,
  pets: `
洗护
小型犬洗澡 68 shop 5公斤内 poodle+bathtub
中大型犬洗澡 128 shop 25公斤内 dog-face+bathtub
猫咪洗澡 98 shop 不限品种 cat-face+bubbles
狗狗美容 198 shop 含造型 poodle+scissors
上门
上门喂猫 39 door 30分钟·1人 cat+canned-food
上门遛狗 45 door 40分钟·1人 dog+running-shoe
寄养
宠物寄养 88 shop 1天 dog-face~40+house`,
  fitness: `
私教
私教体验课 99 shop 60分钟 person-lifting-weights+stopwatch
私教十次课 1980 shop 10次 ph:barbell~215+stopwatch
上门私教 328 door 60分钟·1人 person-running+house
团课
瑜伽单次课 59 shop 75分钟 person-in-lotus-position+lotus
拳击单次课 79 shop 60分钟 boxing-glove+stopwatch
游泳
游泳单次票 45 shop 不限时 person-swimming+goggles
游泳私教课 299 shop 60分钟 man-swimming+stopwatch
球类
羽毛球场地 80 shop 2小时 badminton`,
  baby: `
照护
育儿嫂上门 268 door 8小时·1人 baby-bottle+house
临时照看 158 door 4小时·1人 teddy-bear+watch
小儿推拿 138 door 45分钟·1人 baby+herb
洗浴
婴儿游泳 88 shop 含抚触 baby+bathtub
满月剃头 168 door 含胎毛笔·1人 baby+scissors
课堂
亲子早教课 99 shop 60分钟 puzzle-piece+teddy-bear`,
  lessons: `
音乐
钢琴一对一 168 shop 45分钟 musical-keyboard+musical-notes
吉他一对一 128 shop 45分钟 guitar+musical-notes
小提琴上门课 258 door 60分钟·1人 violin+house
美术
儿童画体验课 49 shop 90分钟 artist-palette+crayon
书法体验课 59 shop 90分钟 paintbrush+scroll
运动
篮球体验课 69 shop 90分钟 basketball
足球体验课 69 shop 90分钟 soccer-ball`,
  cook: `
上门做饭
家常四菜一汤 98 door 食材自备·1人 cook+pot-of-food
宴请八菜一汤 238 door 食材自备·1人 cook+fork-and-knife-with-plate
生日宴 688 door 10人以内·2人 cook+birthday-cake
年夜饭 888 door 10人以内·2人 cook+dumpling
烘焙
蛋糕体验课 128 shop 含材料 cupcake+cook
私房小宴 368 shop 4人套餐 fork-and-knife-with-plate+candle`,
  car: `
洗美
标准洗车 35 shop 五座轿车 automobile+bubbles
精致洗车 98 shop 含内饰 automobile~140+sponge
打蜡 168 shop 五座轿车 automobile~40+sparkles
上门
上门洗车 68 door 五座轿车·1人 automobile~220+droplet
搭电救援 88 door 10公里内·1人 battery+automobile
更换轮胎 120 door 不含轮胎·1人 wheel+wrench
保养
小保养工时 158 shop 不含机油 oil-drum+wrench`,
}

export type ServiceKind = keyof typeof menus | 'appliances'

const appliances =
  '空调:ph:fan~190 冰箱:ph:thermometer-cold~205 洗衣机:ph:washing-machine~205 电视机:television 热水器:ph:shower~20 油烟机:ph:oven~205 燃气灶:ph:fire~20 微波炉:ph:oven~120 烤箱:ph:oven~20 洗碗机:bowl-with-spoon 净水器:potable-water 电脑:laptop 手机:mobile-phone 打印机:printer 电风扇:ph:fan~120 吸尘器:ph:wind~260 电饭煲:ph:cooking-pot~15 音响:ph:speaker-hifi~260 投影仪:film-projector 电动车:motor-scooter'
const works = '上门检测:39 故障维修:129 深度清洗:99 安装:119 拆机:79 移机:169 更换配件:149 年度保养:199 除味除菌:89 旧机回收:10'

/** A large repair shop: every kind of work for every appliance, 200 services. */
const applianceMenu = appliances
  .split(' ')
  .flatMap((entry) => {
    const [name = '', ...picture] = entry.split(':')
    return [name, ...works.split(' ').map((work) => `${name}${work.replace(':', ' ')} door 1台·1人 ${picture.join(':')}+toolbox`)]
  })
  .join('\n')

export interface CatalogueEntry {
  group: string
  name: string
  /** Yuan. */
  price: number
  /** 1 at the shop, 2 at the customer's door. */
  serviceType: 1 | 2
  unit: string
  /** How many people come. */
  staff: number
  /** What the picture shows: the main object, then a smaller one beside it. */
  subject: string
  picture: string
}

function readMenu(kind: ServiceKind): CatalogueEntry[] {
  let group = ''
  const subjects: string[] = []
  return (kind === 'appliances' ? applianceMenu : menus[kind])
    .trim()
    .split('\n')
    .flatMap((line) => {
      const [name = '', price, way, unit = '', subject = ''] = line.split(' ')
      if (!price) {
        group = name
        return []
      }
      if (!subjects.includes(subject)) subjects.push(subject)
      return [
        {
          group,
          name,
          price: Number(price),
          serviceType: way === 'door' ? (2 as const) : (1 as const),
          unit,
          staff: Number(unit.match(/(\d+)人$/)?.[1] ?? 1),
          subject,
          picture: `/static/demo/life/${kind}-${subjects.indexOf(subject) + 1}.png`,
        },
      ]
    })
}

export const serviceKinds = [...Object.keys(menus), 'appliances'] as ServiceKind[]

const catalogue = new Map(serviceKinds.map((kind) => [kind, readMenu(kind)]))
export const menuOf = (kind: ServiceKind): CatalogueEntry[] => catalogue.get(kind)!

/** The platform's categories. The first one contains all services. */
export const platformCategories: { id: number; name: string; kinds: ServiceKind[] }[] = [
  { id: 1, name: '全部服务', kinds: serviceKinds },
  { id: 2, name: '家政洗护', kinds: ['housekeeping', 'laundry', 'cook'] },
  { id: 3, name: '维修安装', kinds: ['repair', 'appliances', 'lock'] },
  { id: 4, name: '搬家跑腿', kinds: ['moving'] },
  { id: 5, name: '美发美甲', kinds: ['hair', 'nails'] },
  { id: 6, name: '按摩养生', kinds: ['massage'] },
  { id: 7, name: '摄影写真', kinds: ['photo'] },
  { id: 8, name: '宠物服务', kinds: ['pets'] },
  { id: 9, name: '运动健身', kinds: ['fitness'] },
  { id: 10, name: '母婴教育', kinds: ['baby', 'lessons'] },
  { id: 11, name: '汽车养护', kinds: ['car'] },
]

export const categoryOf = (kind: ServiceKind) => platformCategories.find(({ id, kinds }) => id > 1 && kinds.includes(kind))!

/** Name, kind and opening hours; the first belongs to the demo seller. */
const shopLines = `
林夏家政服务 housekeeping 08:00-20:00
剪艺造型 hair 10:00-21:00
万修到家 appliances 08:00-21:00
湖畔推拿馆 massage 11:00-23:00
快手搬家 moving 07:00-20:00
拾光照相馆 photo 09:30-19:30
毛孩子宠物洗护 pets 10:00-20:00
燃力健身 fitness 07:00-22:00
安心修 repair 08:00-20:00
指尖美甲 nails 10:00-21:30
小橙洗衣 laundry 09:00-20:00
老张开锁 lock 06:00-23:00
暖暖育儿 baby 08:00-20:00
主厨到家 cook 09:00-21:00
亮洁洗车 car 08:00-20:00
琴语艺术教室 lessons 09:00-20:00
净屋保洁 housekeeping 08:00-19:00
阿杰理发 hair 09:30-20:30
松舒堂 massage 10:30-22:30
顺达搬运 moving 07:30-19:30
一间写真 photo 10:00-20:00
猫和狗的家 pets 09:30-19:30
蓝湾游泳健身 fitness 06:30-21:30
邻里水电工 repair 07:30-20:30
花漾美甲美睫 nails 10:30-21:00
白鲸干洗 laundry 08:30-20:30
金匙开锁 lock 07:00-22:00
月亮妈妈 baby 08:30-18:30
巷子私厨 cook 10:00-20:00
轻车熟路 car 08:30-19:30
童画小院 lessons 09:30-19:30
家家净 housekeeping 07:30-19:30
风尚发型 hair 10:00-21:30
足下生风 massage 12:00-23:30
蚂蚁小件搬家 moving 08:00-21:00
胶片日记 photo 10:00-19:00
汪汪队长 pets 10:00-21:00
一块练 fitness 08:00-22:00
巧匠维修 repair 08:30-19:30
甜甜圈美甲 nails 11:00-21:00
晴天洗护 laundry 09:00-19:00
小院食堂 cook 10:00-19:00
星光音乐坊 lessons 10:00-20:00
锋行养车 car 09:00-19:00`

export interface DemoShop {
  id: number
  businessName: string
  kind: ServiceKind
  opens: string
  closes: string
  /** Counts the shops of the same kind. Their services and prices vary with it. */
  variant: number
  logoPic: string
}

export const demoShops: DemoShop[] = shopLines
  .trim()
  .split('\n')
  .map((line, index, lines) => {
    const [businessName = '', kind = '', hours = ''] = line.split(' ')
    const [opens = '', closes = ''] = hours.split('-')
    return {
      id: index + 1,
      businessName,
      kind: kind as ServiceKind,
      opens,
      closes,
      variant: lines.slice(0, index).filter((other) => other.includes(` ${kind} `)).length,
      logoPic: `/static/demo/life/shop-${index + 1}.png`,
    }
  })

/** The background picture of all shops of a kind. */
export const coverPicture = (kind: ServiceKind) => `/static/demo/life/cover-${kind}.png`

/** Shops of a kind offer most of the same services, at slightly different prices. */
export const servicesOf = ({ kind, variant }: DemoShop): CatalogueEntry[] =>
  menuOf(kind)
    .filter((_, index) => !variant || index % 7 !== variant + 2)
    .map((entry) => ({ ...entry, price: entry.price + (entry.price > 60 ? variant * 6 : variant) }))
