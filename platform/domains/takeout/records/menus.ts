/**
 * The menus of the demo shops. A line with one word starts a group; the others hold name, price, picture and the customer's
 * choices. Pictures such as "dish-2" and "fresh-3" are shared with other domains.
 */
export const menus = {
  noodles: `
招牌面
老杭州片儿川 19 noodles-greens 份量 辣度
红烧牛肉面 26 noodles-beef 份量 辣度
虾爆鳝面 38 noodles-shrimp 份量
番茄鸡蛋面 17 noodles-egg 份量
重庆小面 15 noodles-spicy 份量 辣度
拌面
葱油拌面 12 noodles-scallion 份量
香辣杂酱面 16 noodles-mince 辣度
馄饨与汤
鲜肉小馄饨 12 soup-wonton 份量
虾仁大馄饨 19 soup-prawn-wonton 份量
酸辣汤 8 soup-hot
小食
卤蛋 2.5 eggs
凉拌黄瓜 8 fry-cucumber
香炸小酥肉 18 fry-pork`,
  rice: `
招牌盖饭
黑椒牛柳饭 28 rice-beef 份量
照烧鸡腿饭 25 rice-chicken 份量
农家小炒肉饭 24 rice-pork 份量 辣度
番茄牛腩饭 29 rice-tomato-beef 份量
咖喱鸡块饭 23 dish-7 份量 辣度
炒饭
扬州炒饭 18 rice-fried 份量
虾仁蛋炒饭 22 rice-prawn 份量
单点小菜
蒜蓉西兰花 12 fry-greens
酸辣土豆丝 11 fry-potato 辣度
香煎荷包蛋 3 rice-egg
汤品
今日例汤 5 soup-clear
玉米排骨汤 15 soup-corn
紫菜蛋花汤 6 soup-seaweed`,
  hangzhou: `
杭帮名菜
东坡肉 38 fry-ribs
龙井虾仁 68 fry-seafood
西湖醋鱼 58 soup-fish
叫花童鸡 88 dish-14
笋干老鸭煲 78 soup-clear
时令小炒
油焖春笋 32 fry-bamboo
清炒河虾 49 fry-prawns
葱油蚕豆 22 fry-beans
干炸响铃 26 fry-tofu-skin
主食
米饭 2 dish-30
桂花糖藕 18 fry-lotus
宋嫂鱼羹 36 soup-fish-broth`,
  dumplings: `
手工水饺
白菜猪肉水饺 18 plate-dumplings-cabbage 个数
韭菜鸡蛋水饺 16 plate-dumplings-egg 个数
三鲜虾仁水饺 26 plate-dumplings-prawn 个数
小笼与煎包
鲜肉小笼包 15 dish-5
蟹粉小笼包 32 plate-buns-crab
生煎包 13 plate-buns-fried
馄饨与粥
荠菜大馄饨 17 soup-prawn-wonton 份量
小米粥 5 soup-porridge 温度
凉菜
口水鸡 22 fry-chicken 辣度
拍黄瓜 8 fry-cucumber`,
  malatang: `
麻辣烫套餐
经典荤素麻辣烫 26 soup-hot 份量 辣度
肥牛麻辣烫 34 soup-hot-beef 份量 辣度
番茄麻辣烫 27 soup-hot-tomato 份量
麻辣香锅
虾滑香锅 45 fry-seafood 辣度
排骨香锅 48 fry-ribs 辣度
素香锅 29 fry-potato 辣度
加点
手打虾滑 16 dish-29
宽粉 5 noodles-spicy
油豆皮 6 fry-tofu-skin
饮品
冰镇酸梅汤 6 cup-plum`,
  barbecue: `
羊肉与牛肉
羊肉串（5串） 28 skewers-meat 辣度
牛肉串（5串） 30 skewers-beef 辣度
烤羊排 68 dish-35 辣度
鸡肉与海鲜
烤鸡翅（3串） 21 skewers-chicken 辣度
烤大虾（3串） 33 skewers-sea 辣度
铁板鱿鱼 25 skewers-squid 辣度
蔬菜与主食
烤香菇（5串） 12 skewers-greens 辣度
烤茄子 15 fry-aubergine 辣度
炒面 16 noodles-spicy 份量 辣度
饮品
冰镇酸梅汤 6 cup-plum
精酿小麦啤酒 15 drinks-2`,
  crayfish: `
小龙虾
蒜蓉小龙虾 98 fry-crayfish-garlic 斤两
十三香小龙虾 98 fry-crayfish 斤两 辣度
麻辣小龙虾 95 fry-crayfish-hot 斤两 辣度
海鲜
香辣蟹 118 dish-34 辣度
葱姜炒花蛤 32 fry-clams
油焖大虾 58 fry-prawns
配菜
盐水毛豆 12 fry-beans
拌面 8 noodles-greens
饮品
柠檬茶 10 cup-lemon 温度`,
  burgers: `
汉堡
香辣鸡腿堡 18 dish-2 辣度
双层牛肉芝士堡 28 plate-burger-cheese
鳕鱼堡 22 plate-burger-fish
炸鸡
黄金脆皮炸鸡 26 dish-14 辣度
香辣鸡翅（4只） 18 plate-wings
小食
薯条 11 dish-13 份量
洋葱圈 12 plate-onion-rings
热狗卷 13 dish-12
饮品
冰可乐 7 cup-plum 温度
柠檬茶 9 cup-lemon 温度`,
  pizza: `
披萨
玛格丽特披萨 49 dish-3 尺寸
意式香肠披萨 59 plate-pizza-bacon 尺寸
至尊海鲜披萨 69 plate-pizza-seafood 尺寸
意面与焗饭
番茄肉酱意面 32 dish-8
奶油培根意面 36 plate-pasta-bacon
芝士焗饭 34 dish-16
小食与沙拉
凯撒沙拉 26 dish-17
炸薯角 16 dish-13
提拉米苏 28 dish-21`,
  sushi: `
寿司
三文鱼寿司（6贯） 42 dish-4
什锦寿司拼盘 68 plate-sushi
鳗鱼饭团 15 dish-27
定食
鳗鱼饭 56 rice-eel
日式咖喱猪排饭 36 dish-7
天妇罗定食 45 dish-6
拉面
豚骨拉面 35 noodles-ramen 辣度
味噌拉面 33 noodles-miso 辣度
小食
关东煮 18 dish-28
三色团子 12 dish-26`,
  light: `
沙拉碗
鸡胸肉能量碗 32 dish-17
三文鱼藜麦碗 42 rice-salmon
牛油果素食碗 29 rice-avocado
三明治与卷
全麦鸡肉三明治 22 dish-18
墨西哥鸡肉卷 24 dish-10
金枪鱼塔可 26 dish-9
鲜榨果饮
鲜榨芒果汁 18 cup-mango 温度
生椰水 15 cup-coconut`,
  breakfast: `
早点
手抓饼加蛋 9 dish-31 辣度
鲜肉包（2个） 5 dish-5
茶叶蛋 2 eggs
粢饭团 8 dish-27
粥品
皮蛋瘦肉粥 9 soup-porridge 份量
小米南瓜粥 6 soup-pumpkin 份量
饮品
现磨豆浆 4 cup-soy 温度 糖度
热牛奶 6 drinks-11`,
  milkTea: `
招牌奶茶
黑糖珍珠奶茶 15 cup-pearl 杯型 温度 糖度
芝士奶盖红茶 17 cup-cheese 杯型 温度 糖度
抹茶珍珠拿铁 18 cup-matcha 杯型 温度 糖度
鲜果茶
多肉葡萄 21 cup-grape 杯型 糖度
杨枝甘露 22 cup-mango 杯型 糖度
满杯草莓 23 cup-strawberry 杯型 糖度
手打柠檬茶 14 cup-lemon 杯型 温度 糖度
白桃乌龙 18 cup-peach 杯型 温度 糖度
小食
鸡蛋仔 12 dish-20`,
  coffee: `
咖啡
冰美式 16 cup-coffee 杯型 温度
拿铁 21 cup-latte 杯型 温度 糖度
生椰拿铁 23 cup-coconut-latte 杯型 温度
非咖啡
抹茶拿铁 23 cup-matcha 杯型 温度 糖度
柠檬气泡水 15 cup-lemon
现烤点心
原味可颂 12 dish-40
甜甜圈 10 dish-22
火腿三明治 18 dish-18`,
  bakery: `
蛋糕
草莓奶油蛋糕 32 dish-21
生日蛋糕 168 dish-38 尺寸
纸杯蛋糕 12 dish-39
面包
黄油可颂 11 dish-40
苹果派 16 dish-37
松饼 18 dish-19
甜品
焦糖布丁 12 dish-23
香草冰淇淋 14 dish-24
红豆沙小丸子 13 soup-bean 温度
水果捞 19 soup-milk`,
  fruit: `
当季鲜果
红颜草莓 32 fresh-1 斤两
阳光葡萄 29 fresh-2 斤两
麒麟西瓜 18 fresh-3 斤两
水蜜桃 22 fresh-4 斤两
车厘子 49 fresh-5 斤两
热带水果
海南芒果 16 fresh-6 斤两
金钻凤梨 15 fresh-7
猕猴桃 18 fresh-8 斤两
日常水果
砂糖橘 13 fresh-9 斤两
红富士苹果 12 fresh-10 斤两
蓝莓 19 fresh-11
香蕉 8 fresh-12 斤两`,
  fresh: `
蔬菜
西兰花 6.5 fresh-16
娃娃菜 5 fry-baby-cabbage
肉禽
精品牛腩 45 fresh-15 斤两
土鸡蛋（10枚） 16 eggs
水产
鲜活基围虾 39 fresh-13 斤两
梭子蟹 58 fresh-14 斤两
净菜
番茄牛腩净菜 36 fry-beef
鱼香肉丝净菜 19 fry-pork`,
  supermarket: `
零食
黄油曲奇 13.9 snacks-1
牛奶巧克力 15.5 snacks-2
爆米花 8.8 snacks-5
烤花生 9.9 snacks-9
饮料
果汁饮料 5.5 drinks-5
鲜牛奶 12.8 drinks-11
日用百货
牙刷两支装 12.9 care-1
香皂 6.9 care-2
卷纸十卷装 19.9 care-5
沐浴露 29.9 care-6
速食
肉罐头 18.5 snacks-13`,
  liquor: `
红酒与香槟
干红葡萄酒 88 drinks-1
起泡酒 99 drinks-3
啤酒
精酿小麦啤酒 12 drinks-2 瓶数
畅饮装啤酒 10 drinks-16 瓶数
清酒与鸡尾酒
纯米清酒 68 drinks-4
果味鸡尾酒 15 drinks-12
下酒小食
烤花生 9.9 snacks-9
椒盐脆饼 8.9 snacks-8`,
} as const

export type MenuKind = keyof typeof menus

/** The values of each choice. The price is multiplied by `times`, then `extra` is added. */
export const choices: Record<string, [name: string, extra?: number, times?: number][]> = {
  份量: [['标准份'], ['大份', 5]],
  辣度: [['不辣'], ['微辣'], ['中辣'], ['重辣']],
  温度: [['常温'], ['少冰'], ['热']],
  糖度: [['七分糖'], ['半糖'], ['全糖'], ['不另外加糖']],
  杯型: [['中杯'], ['大杯', 3]],
  个数: [['12个'], ['20个', 10]],
  斤两: [['1斤'], ['2斤', -1, 2]],
  尺寸: [['8寸'], ['10寸', 20]],
  瓶数: [['单瓶'], ['6瓶', -5, 6]],
}

const stalls = [
  {
    ways: '小炒 红烧 干锅 香辣 孜然 葱爆 泡椒 酱爆 铁板 黑椒 回锅 水煮',
    things:
      '牛肉:38:fry-beef 羊肉:42:fry-lamb 鸡丁:26:fry-chicken 五花肉:32:fry-pork 里脊:29:fry-loin 排骨:39:fry-ribs 肥肠:36:fry-chitterlings 腊肉:33:fry-bacon 鸭块:35:fry-duck 鸡翅:28:fry-wings 牛蛙:45:fry-frog 猪肝:25:fry-liver',
  },
  {
    ways: '蒜蓉 葱姜 香辣 椒盐 酱爆 爆炒 干锅 泡椒',
    things:
      '虾仁:39:fry-seafood 鱿鱼:35:fry-squid 花蛤:28:fry-clams 鱼片:36:fry-fish 大虾:48:fry-prawns 蛏子:38:fry-razor-clams 田螺:26:fry-snails 带鱼:33:fry-hairtail',
  },
  {
    ways: '清炒 蒜蓉 干锅 香辣 家常 蚝油 酸辣',
    things:
      '土豆片:16:fry-potato 花菜:18:fry-cauliflower 包菜:15:fry-greens 茄子:19:fry-aubergine 四季豆:18:fry-beans 豆腐:14:fry-tofu 藕片:17:fry-lotus 莴笋:16:fry-celtuce 杏鲍菇:20:fry-mushroom 木耳:19:fry-fungus 娃娃菜:16:fry-baby-cabbage 千张:15:fry-tofu-skin',
  },
]
const stallGroups = '牛羊禽肉 河海鲜 田园时蔬'.split(' ')

/** The menu of a large food stall: every way of cooking for every ingredient, with rice and soup 300 dishes. */
export const stallMenu = [
  ...stalls.flatMap(({ ways, things }, index) => [
    stallGroups[index]!,
    ...ways.split(' ').flatMap((way) =>
      things.split(' ').map((thing) => {
        const [name, price, picture] = thing.split(':')
        return `${way}${name} ${price} ${picture}${way === '香辣' || way === '干锅' ? ' 辣度' : ''}`
      }),
    ),
  ]),
  '主食与汤',
  '米饭 2 dish-30',
  '扬州炒饭 16 rice-fried 份量',
  '紫菜蛋花汤 8 soup-seaweed',
  '番茄蛋汤 9 soup-tomato-egg',
  '酸辣汤 10 soup-hot',
  '例汤 6 soup-clear',
  '老火玉米汤 16 soup-corn',
  '冰镇酸梅汤 6 cup-plum',
].join('\n')
