/*
 * Builds the demo listings for rent and for sale from short word lists and an index, whose
 * arithmetic takes the place of chance and gives the same values every time. Makers such as
 * `flatToLet`, `homeForSale` and `premisesListing` work out a sketch, and `toListing` completes it
 * with region, papers, facilities and publisher. `assignTo` hands some of the results to demo
 * accounts in various states, and `spread` sets the positions last. Titles and tags lead:
 * decoration, viewing times, facilities and terms are matched to what they promise.
 */
import type { HouseIlk, HouseLayout, HousePremises } from '@/api/houseListings'
import type { HouseRelease, ReleasedHouse } from '@/api/houseReleases'
import type { Draft } from '../../../records'
import { demoPosition } from '../../localShops/nearby'
import { demoUser } from '../../people/records'
import { demoFacilities } from './facilities'
import type { Listing } from './listings'
import { demoLayouts, housePictures, planOf } from './pictures'

/** Name, metro station, nearby landmark. */
const communities = `
澜庭花园 文苑路 西城广场
云杉雅苑 学院路 万象汇
栖溪里 望江路 滨河公园
青枫公馆 朝晖路 城北天地
梧桐里 体育场路 老城集市
金桂苑 长青路 金桂小学
望山府 凤鸣路 半山森林公园
书香名邸 学院路 文苑中学
星河时代 银河路 星河汇商圈
紫荆花苑 桂花路 社区医院
湖心屿 松涛路 湖心公园
锦绣江南 临江路 江畔绿道
`
  .trim()
  .split('\n')
  .map((line) => line.split(' ') as [name: string, metro: string, around: string])

/** The keywords that the search suggests. */
export const suggestedKeywords = [
  ...communities.map(([name]) => name),
  ...communities.map(([, metro]) => `${metro}地铁站`),
  '两居',
  '三居',
  '合租',
  '奶茶店',
  '带车位',
]

const orientations = ['南', '南', '东', '西', '南', '北']

/** User ids of the publishers. Agents and the developer publish as a business. */
const landlords = [4, 5, 6, 7, 8]
export const agents = [9, 10, 11]
export const developer = 12
const isAgent = (ownerId: number) => agents.includes(ownerId) || ownerId === developer

/**
 * Wraps around at the end of the list, so any whole index from 0 up works, however large. The list
 * must not be empty: the `!` only silences the type check, and the result would be `undefined`.
 */
const pick = <Value>(values: readonly Value[], index: number) => values[index % values.length]!
/** Picks up to `count` different tags. */
const pickTags = (texts: string, index: number, count: number) => {
  const list = texts.split(' ')
  // Wrapping around can hit a tag twice, and the filter then keeps the first, so the result may be
  // shorter than `count`. With the six tags of plants, index 0 picks places 0, 3 and 0 again,
  // which leaves two tags. With the nine tags of flats it picks 0, 3 and 6.
  return Array.from({ length: count }, (_, at) => pick(list, index * 2 + at * 3)).filter((text, at, all) => all.indexOf(text) === at)
}

/**
 * Both are JSON texts, the form in which a submitted listing carries them too.
 */
const region = {
  area: JSON.stringify([330000, 330100, 330106]),
  areaStr: JSON.stringify(['浙江省', '杭州市', '西湖区']),
}
const papers = { houseBookIndexPageImg: housePictures.papers[0], houseBookInfoPageImg: housePictures.papers[0] }
/** Whoever publishes as a business has to upload the owner's identity documents. */
const ownerPapers = {
  ownerName: '周予安',
  ownerIdFrontImg: '/static/house/mine_certify_photo01.png',
  ownerIdBackImg: '/static/house/mine_certify_photo02.png',
}

/** `decoration` of an unfinished interior ("毛坯"). */
const SHELL = 3

/**
 * What a maker has to work out itself; `toListing` fills in the rest. Without an `ownerId`, the
 * index picks one from five landlords followed by three agents: index 4 gives landlord 8, index 5
 * gives agent 9, whose listing is then published as a business.
 */
interface Sketch {
  ilk: HouseIlk
  index: number
  ownerId?: number
  properties: Partial<ReleasedHouse> & Pick<ReleasedHouse, 'title' | 'propertyType' | 'price'>
  layout?: HouseLayout & { layoutImage: string }
}

function toListing({ ilk, index, properties, layout, ownerId = pick([...landlords, ...agents], index) }: Sketch): Draft<Listing> {
  // Title and tags together are what the listing promises. Changing a word in them can therefore
  // change the decoration, the viewing time, the orientation and the facilities below.
  const text = [properties.title, ...(properties.houseTipList ?? [])].join(' ')
  const says = (words: RegExp) => words.test(text)
  const { propertyType, totalFloor = 1, decoration } = properties
  const features = { propertyType: Number(propertyType), totalFloor: Number(totalFloor), text, isShell: decoration === SHELL }
  const facilities = JSON.stringify(demoFacilities(features, index))
  // Later entries win: the sketch replaces the defaults, and the words of the text replace the
  // sketch. A flat with `decoration` 2 and "精装" in its title ends up with 1. Within the terms it
  // is the sketch that comes last, so a maker could set its own `facilities`.
  const release: HouseRelease = {
    properties: {
      publishType: isAgent(ownerId) ? 2 : 1,
      primary: 0,
      status: 1,
      agentRate: 0,
      houseTipList: [],
      ...region,
      ...papers,
      ...properties,
      ...(says(/精装/) && { decoration: 1 }),
      ...(says(/随时看房/) && { viewHouseTimeText: '随时看房' }),
      isTopFloor: properties.floor === properties.totalFloor ? 1 : 0,
      [ilk === 'rent' ? 'propertiesRent' : 'propertiesSale']: {
        facilities,
        ...properties[ilk === 'rent' ? 'propertiesRent' : 'propertiesSale'],
      },
    },
    ...(layout && { propertiesLayoutList: [{ ...layout, ...(says(/朝南|南北通透/) && { orientation: '南' }), price: properties.price }] }),
  }
  // Position 0 is only a placeholder that `spread` replaces once it knows the whole list.
  return { ilk, ownerId, status: 2, hasPassed: true, release, ...demoPosition(0), isTemplate: true }
}

/**
 * Rounds to the nearest multiple of `unit`: 5,230 with a unit of 50 gives 105 × 50 = 5,250.
 */
const round = (amount: number, unit: number) => Math.round(amount / unit) * unit

const describeHome = (index: number, [name, metro, around]: (typeof communities)[number]) =>
  pick(
    [
      `${name}实拍房源，步行约${5 + (index % 8)}分钟到${metro}地铁站，楼下就是${around}。`,
      `位于${name}，采光好、户型方正。周边有${around}，${metro}地铁站通勤方便。`,
      `自住装修，保养得很好。${around}近在咫尺，去${metro}地铁站不用过马路。`,
    ],
    index,
  )

/**
 * Works out what whole flats, shared homes and sales have in common. The step of 5 shares no
 * factor with the 12 communities, so all of them appear before one repeats: 0, 5, 10, 3 and so on.
 * The titles built from this only have words for one to five rooms, which limits the layouts that
 * may be passed in.
 */
function home(index: number, layouts = demoLayouts) {
  const community = pick(communities, index * 5)
  const [room, living, bath, areaSize] = pick(layouts, index)
  const isVilla = room >= 5
  const totalFloor = isVilla ? 3 : 6 + ((index * 7) % 27)
  // The remainder is at most `totalFloor - 1`, so the floor stays within the building. Index 3
  // gives 6 + 21 = 27 floors, and 33 % 27 = 6 puts the home on floor 7.
  const floor = isVilla ? 1 : 1 + ((index * 11) % totalFloor)
  return {
    isVilla,
    community,
    layout: {
      room,
      living,
      bath,
      areaSize: areaSize + (index % 5),
      orientation: pick(orientations, index),
      layoutImage: planOf({ room, living, bath }),
    },
    shared: {
      communityName: community[0],
      address: community[0],
      floor,
      totalFloor,
      buildingNumber: `${1 + (index % 12)}栋${1 + (index % 3)}单元${floor}0${1 + (index % 4)}室`,
      viewHouseTimeText: pick(['随时看房', '仅周末', '工作日晚上和周末', '随时看房'], index),
      describe: describeHome(index, community),
    },
  }
}

/** Further pictures of a home, shown after its living room. */
const interiorPictures = (index: number) => [
  pick(housePictures.bedrooms, index),
  pick(housePictures.kitchens, index),
  pick(housePictures.baths, index),
]

function flatToLet(index: number): Draft<Listing> {
  const { community, isVilla, layout, shared } = home(index)
  // The rent is 52 to 72 yuan per square metre, depending on the index. At index 1 it is 59, so 89
  // m² give 5,251, rounded to 5,250.
  const price = round(layout.areaSize * (52 + ((index * 7) % 21)), 50)
  const cover = pick(housePictures.livings, index)
  const houseTipList = pickTags('近地铁 拎包入住 随时看房 家电齐全 南北通透 押一付一 近商超 带阳台 可养宠物', index, 3)
  // The tag "押一付一" promises one month's deposit and monthly payment, so it overrides the terms
  // chosen by index. Index 1 draws this tag and gets 1 and 1. Index 3 does not, and gets a deposit
  // of two months and payment every 12, which maps to `paymentCycle` 3. Another `payMonth` needs
  // an entry in that map as well.
  const hasLowDeposit = houseTipList.includes('押一付一')
  const depositMonth = hasLowDeposit ? 1 : 1 + (index % 2)
  const payMonth = hasLowDeposit ? 1 : pick([1, 3, 3, 12] as const, index)
  return toListing({
    ilk: 'rent',
    index,
    layout,
    properties: {
      ...shared,
      title: `${community[0]} ${pick(['精装', '温馨', '朝南', '品质', '拎包入住'], index)}${'一二三四五'[layout.room - 1]}居 整租`,
      propertyType: isVilla ? 3 : pick([1, 1, 2, 1, 5], index),
      price,
      managementFee: round(layout.areaSize * 6, 10),
      decoration: pick([1, 2, 1], index),
      sitePlan: cover,
      houseImgList: [cover, ...interiorPictures(index), layout.layoutImage],
      houseTipList,
      propertiesRent: {
        rentalType: 1,
        depositMonth,
        payMonth,
        paymentCycle: ({ 1: 1, 3: 2, 12: 3 } as const)[payMonth],
        deposit: price * depositMonth,
        leaseTerm: pick([12, 6, 3], index),
        waterBill: 2.9,
        electricityBill: 0.54,
      },
    },
  })
}

/** Homes for several tenants, with a second bathroom for one of them. */
const sharedLayouts = demoLayouts.filter(([room, , bath]) => room < 5 && bath > 1)

/**
 * Lets one room of a shared home. Its own 12 to 20 m² replace the area of the home, while the room
 * counts and the plan still describe the whole home. The cover is already a bedroom, so `slice(1)`
 * leaves out the bedroom of the interior pictures. The shifted indexes keep rooms from repeating
 * the flats with the same number.
 */
function roomToLet(index: number): Draft<Listing> {
  const { community, layout, shared } = home(index + 3, sharedLayouts)
  const price = round(900 + ((index * 370) % 1700), 50)
  const areaSize = 12 + (index % 9)
  const cover = pick(housePictures.bedrooms, index + 4)
  return toListing({
    ilk: 'rent',
    index: index + 30,
    layout: { ...layout, areaSize },
    properties: {
      ...shared,
      title: `${community[0]} ${pick(['主卧带阳台', '次卧朝南', '主卧独卫', '次卧安静'], index)} 合租`,
      propertyType: 1,
      price,
      managementFee: 0,
      sitePlan: cover,
      houseImgList: [cover, ...interiorPictures(index + 9).slice(1), layout.layoutImage],
      houseTipList: pickTags('近地铁 独卫 只限女生 禁烟 可做饭 WIFI 不养宠物 半年起租', index, 3),
      propertiesRent: {
        rentalType: 2,
        depositMonth: 1,
        payMonth: 1,
        paymentCycle: 1,
        deposit: price,
        leaseTerm: 6,
        waterBill: 2.9,
        electricityBill: 0.54,
      },
    },
  })
}

function homeForSale(index: number): Draft<Listing> {
  const { community, isVilla, layout, shared } = home(index + 1)
  // At index 1 a square metre costs 26,900 yuan, so 89 m² come to 2,394,100, rounded to 2,390,000.
  const price = round(layout.areaSize * (24_000 + ((index * 2_900) % 26_000)), 10_000)
  const merit = pick(['南北通透', '满五唯一', '边套采光好', '学区房'], index)
  const houseTipList = pickTags('满五唯一 学区房 地铁房 精装修 南北通透 带车位 户型方正 视野好', index, 3)
  // Keeps the details true to the advertisement: where this finds "满五唯一", the ownership term is at
  // least 5 and `fiveYearsOnly` is 1. The merit does not count for villas, because their title
  // does not show it.
  const has = (tip: string) => houseTipList.includes(tip) || (!isVilla && merit === tip)
  const decoration = has('精装修') ? 1 : pick([1, 2, SHELL, 1] as const, index)
  const isShell = decoration === SHELL
  // Every fourth home, from index 2 on, is a shell. Dividing the index by 4 therefore moves the
  // cover on by one picture from each shell to the next: index 2 starts at picture 0, index 6 at
  // picture 1. The other shell pictures follow, since furnished rooms would contradict the
  // decoration.
  const [cover = '', ...others] = isShell
    ? housePictures.shells.map((_, at) => pick(housePictures.shells, Math.floor(index / 4) + at))
    : [pick(housePictures.livings, index + 36), ...interiorPictures(index + 5)]
  return toListing({
    ilk: 'sale',
    index,
    layout,
    properties: {
      ...shared,
      title: `${community[0]} ${isVilla ? '花园别墅' : `${merit} ${'一二三四五'[layout.room - 1]}居`}`,
      propertyType: isVilla ? 3 : pick([1, 1, 2, 1, 5], index),
      price,
      decoration,
      propertyStatus: isShell ? '空置' : pick(['空置', '自住', '租客在住'], index),
      ...(isShell && { describe: `${community[0]}毛坯现房，户型方正，可以按自己的想法装修。楼下就是${community[2]}。` }),
      ownerType: pick(['本人', '本人', '亲属', '代理'], index),
      sitePlan: cover,
      houseDetailImgList: [cover, ...others],
      exteriorImgList: [pick(isVilla ? housePictures.villas : housePictures.towers, index)],
      houseTipList,
      propertiesSale: {
        ownershipTerm: has('满五唯一') ? 5 + ((index * 3) % 15) : 1 + (index % 9),
        schoolDistrictQuota: has('学区房') ? '可用' : pick(['已占用', '无学区'], index),
        fiveYearsOnly: has('满五唯一') ? 1 : 0,
        completed: 2,
        origin: 2,
      },
    },
  })
}

interface PremisesKind {
  propertyType: number
  names: string
  addresses: string
  pictures: readonly string[]
  tips: string
  /** From the smallest to the largest, in square metres. */
  sizes: [from: number, to: number]
  /** Yuan per square metre: `rent` for a month, `price` to buy. */
  rent: number
  price: number
  describe: string
  /** Further details, by the index of the name in `names`. */
  more: (index: number) => HousePremises
}

/**
 * Pictures, names and the types in `more` are picked by the same index, so their order has to
 * agree: the third shop name, 社区水果店铺, goes with the third picture and `storeType` 3. Spaces
 * separate the entries in the texts, so no single name, address or tag may contain one.
 */
const premises = {
  shop: {
    propertyType: 6,
    names: '转角奶茶店 沿街餐饮旺铺 社区水果店铺 地铁口便利店 临街花店 精品服装店 烘焙坊 理发店铺',
    addresses: '西城广场一层 星河汇商圈 老城集市沿街 万象汇地铁口 金桂路底商 城北天地二层',
    pictures: housePictures.shops,
    tips: '临街旺铺 商圈核心 高客流 可做餐饮 近地铁',
    sizes: [28, 160],
    rent: 150,
    price: 38_000,
    describe: '门头宽、展示面好，周边住宅密集，客流稳定，接手即可营业。',
    more: (index) => ({
      storeType: pick([4, 4, 3, 1, 4, 6, 1, 3], index),
      frontage: 4 + (index % 6),
      floorHeight: 3.5 + (index % 3) / 2,
      depth: 8 + (index % 9),
    }),
  },
  office: {
    propertyType: 7,
    names: '精装全景办公室 创意园独栋办公 地铁口整层写字楼 带隔断小面积办公 江景会议办公 商务公寓办公两用',
    addresses: '西溪时代大厦 滨江云座 城北创意园 万象汇写字楼 银河中心A座',
    pictures: housePictures.offices,
    tips: '写字楼地标 灵活分割 近地铁 商圈核心',
    sizes: [60, 620],
    rent: 96,
    price: 27_000,
    describe: '大面采光，层高舒适，物业管理规范，楼下即是地铁与餐饮。',
    // `split` is only a first choice here: `premisesListing` sets it to 1 when the tags include
    // "灵活分割". The rental office at index 3 gets 2 from this line and 1 in the end.
    more: (index) => ({
      officeType: pick([1, 3, 2, 3, 4, 5], index),
      split: index % 3 ? 1 : 2,
      register: index % 4 ? 1 : 2,
      efficiencyRate: 62 + (index % 18),
      isIncludePropertyFee: index % 2 ? 1 : 2,
    }),
  },
  plant: {
    propertyType: 8,
    names: '标准厂房一楼 独门独院钢结构厂房 带行车重工厂房 电子装配厂房',
    addresses: '城西工业园 长青产业园 东风路工业区',
    pictures: housePictures.plants,
    tips: '独门独院 行车配套 环评齐全 物流便捷 层高优越 电力充足',
    sizes: [800, 5200],
    rent: 24,
    price: 5_200,
    describe: '进出可停大货车，配电充足，办公与宿舍配套齐全。',
    more: () => ({}),
  },
  warehouse: {
    propertyType: 9,
    names: '高台仓库 恒温电商仓 同城配送前置仓 冷链仓库',
    addresses: '城北物流园 长青仓储中心 环城东路货场',
    pictures: housePictures.warehouses,
    tips: '高标仓 恒温恒湿 防火防盗 卸货平台 监控齐全',
    sizes: [300, 3600],
    rent: 30,
    price: 4_600,
    describe: '卸货平台宽敞，全天可进出，监控无死角，可分割出租。',
    more: (index) => ({ warehouseType: pick([4, 1, 6, 3], index) }),
  },
  parking: {
    propertyType: 10,
    names: '地下车位 子母车位 充电桩车位',
    addresses: '澜庭花园地下一层 云杉雅苑地下二层 望山府地库',
    pictures: housePictures.parkings,
    tips: '产权车位 电梯直达 监控覆盖 宽散好停 充电桩车位',
    sizes: [12, 25],
    rent: 32,
    price: 13_000,
    describe: '靠近电梯口，进出方便，停车位宽敞。',
    more: () => ({ parkingType: 3 }),
  },
  land: {
    propertyType: 11,
    names: '工业用地 仓储用地 商业用地',
    addresses: '城西工业园北侧 环城东路延伸段 长青镇口',
    pictures: housePictures.lands,
    tips: '七通一平 交通便利 临主干道 政策支持 可分割',
    sizes: [2000, 16_000],
    rent: 4,
    price: 900,
    describe: '手续齐全，道路与水电已通到地块边，可长期合作。',
    more: (index) => ({ landType: pick([4, 5, 3], index) }),
  },
} satisfies Record<string, PremisesKind>

function premisesListing(ilk: HouseIlk, name: keyof typeof premises, index: number): Draft<Listing> {
  const kind: PremisesKind = premises[name]
  const [from, to] = kind.sizes
  // Multiplying by 37 scatters the sizes instead of letting them grow with the index. Shops at
  // index 0, 1 and 3 take 0, 37 and 11 percent of the range, which gives 28, 77 and 43 m².
  const areaSize = Math.round(from + ((to - from) * ((index * 37) % 100)) / 100)
  const isRent = ilk === 'rent'
  // Names and pictures share this index. It is shifted for sales, so that they look different from rentals.
  const pictureIndex = isRent ? index : index + kind.pictures.length / 2 + 1
  // The shift for sales adds half the number of pictures, so each list of pictures needs an even
  // length. A fractional index would find nothing.
  const cover = pick(kind.pictures, pictureIndex)
  const houseTipList = pickTags(kind.tips, index, 3)
  // The other pictures of shops show other shop fronts, so an interior is added instead.
  const others =
    name === 'shop'
      ? [pick(housePictures.shopInsides, pictureIndex)]
      : kind.pictures.filter((other) => other !== cover).slice(index % 3, (index % 3) + 2)
  const price = isRent ? round(areaSize * kind.rent, 50) : round(areaSize * kind.price, 10_000)
  // Every second rental shop is a business transfer, which changes its title and adds a fee:
  // 30,000 yuan at index 0, 60,000 at index 2.
  const isTransfer = isRent && name === 'shop' && index % 2 === 0
  const totalFloor = name === 'office' ? 12 + (index % 20) : 1 + (index % 4)
  // Adding the property type gives different kinds with the same index different publishers: the
  // first rental shop uses 46 and the first office 47.
  return toListing({
    ilk,
    index: index + 40 + kind.propertyType,
    properties: {
      title: `${pick(kind.names.split(' '), pictureIndex)}${isTransfer ? ' 生意转让' : isRent ? ' 出租' : ' 出售'}`,
      propertyType: kind.propertyType,
      price,
      communityName: pick(kind.addresses.split(' '), index),
      address: pick(kind.addresses.split(' '), index),
      floor: name === 'office' ? 1 + (index % totalFloor) : 1,
      totalFloor,
      sitePlan: cover,
      houseImgList: [cover, ...others],
      houseTipList,
      describe: kind.describe,
      // Every sixth picture of an office shows an empty one.
      decoration: name === 'office' && pictureIndex % 6 === 2 ? SHELL : pick([1, 2] as const, index),
      ...(isTransfer && { transferFee: 30_000 + (index % 6) * 15_000 }),
      propertiesExt: { areaSize, ...kind.more(pictureIndex), ...(houseTipList.includes('灵活分割') && { split: 1 }) },
      ...(isRent && {
        propertiesRent: {
          rentalType: 1,
          depositMonth: 2,
          payMonth: 3,
          deposit: price * 2,
          leaseTerm: 12 + (index % 3) * 12,
          rentFreePeriod: index % 3,
          waterBill: 4.2,
          electricityBill: 0.82,
        },
      }),
    },
  })
}

const projects = '澜庭·云上 江畔一号 青枫里二期 望山府·墅 银河之星 湖心屿·岚院 城北天境 梧桐新城 栖溪云邸 书香御园 星河湾里 临江府'.split(
  ' ',
)

function newBuilding(name: string, index: number): Draft<Listing> {
  const avgPrice = 21_000 + ((index * 3_700) % 32_000)
  // The name decides the kind of project. Only 望山府·墅 ends this way, and it gets villa pictures,
  // three floors and the layouts with five rooms or more. The others get one to three layouts,
  // depending on `index % 3`.
  const isVilla = name.endsWith('墅')
  const shapes = isVilla
    ? demoLayouts.filter(([room]) => room >= 5)
    : [demoLayouts[(index + 2) % 4]!, demoLayouts[6]!, demoLayouts[9]!].slice(0, 1 + (index % 3))
  const types = shapes.map(([room, living, bath, areaSize], at): HouseLayout & { layoutImage: string } => ({
    room,
    living,
    bath,
    areaSize: areaSize + at,
    orientation: '南',
    avgPrice: avgPrice + at * 1_200,
    layoutImage: planOf({ room, living, bath }),
  }))
  const buildings = isVilla ? housePictures.villas : housePictures.towers
  const cover = pick(buildings, index)
  // The release carries only the first layout and takes its price from it. The complete set of
  // layouts goes into `project` below.
  const listing = toListing({
    ilk: 'sale',
    index: index * 4 + 2,
    ownerId: developer,
    layout: types[0],
    properties: {
      title: name,
      communityName: name,
      address: pick(['文苑路', '望江路', '临江路', '凤鸣路'], index) + `${16 + index * 7}号`,
      propertyType: isVilla ? 3 : 1,
      totalFloor: isVilla ? 3 : 18 + (index % 12),
      price: Number(types[0]!.areaSize) * avgPrice,
      decoration: 3,
      sitePlan: cover,
      houseImgList: [cover, pick(buildings, index + 1), ...types.map(({ layoutImage }) => layoutImage)],
      houseTipList: pickTags('近地铁 品牌开发商 精装交付 低密度 带车位', index, 2),
      describe: `${name}由开发商直售，案场每天开放，可预约参观样板间。`,
    },
  })
  return {
    ...listing,
    project: {
      progress: pick(['在售', '待售', '售罄'], index),
      propertyTypes: isVilla ? [3] : pick([[1], [1, 5], [2, 5]], index),
      layouts: types,
    },
  }
}

const times = <Value>(count: number, make: (index: number) => Value) => Array.from({ length: count }, (_, index) => make(index))

/** Gives a listing to a demo account, in the given state. Other towns get no copy of it. */
const assignTo = (listing: Draft<Listing>, ownerId: number, status: Listing['status'], isBusiness = false): Draft<Listing> => {
  // The viewing time is changed in the listing passed in, not in a copy, so this expects a listing
  // made for this call alone.
  const { properties, ...layouts } = listing.release
  // The form needs a template to show other viewing times, and demo listings have none.
  if (properties.viewHouseTimeText) properties.viewHouseTimeText = '随时看房'
  // `hasPassed` has to fit the status, because `putUpAgain` shows a passed listing without a new
  // review. Statuses 0 and 1 count as not passed, and only 0 comes with a reason. A business
  // listing also gets the owner's papers; for others the spread of `false` adds nothing.
  return {
    ...listing,
    ownerId,
    status,
    hasPassed: status >= 2,
    isTemplate: false,
    refuseReason: status === 0 ? '房本信息页不清晰，请重新拍摄后提交' : undefined,
    release: { ...layouts, properties: { ...properties, publishType: isBusiness ? 2 : 1, ...(isBusiness && ownerPapers) } },
  }
}

const { seller, buyer } = demoUser
const states: Listing['status'][] = [2, 0, 1, 3, 5, 2]

/** Spreads the listings over the town, so that kinds and owners are mixed everywhere. */
const spread = (listings: Draft<Listing>[], step: number) =>
  listings.map((listing, at) => ({ ...listing, ...demoPosition((at * step) % listings.length) }))

/**
 * The demo accounts continue the numbering where the town's listings stop: flats 0 to 27 belong to
 * the town, 28 to 33 to the seller, 34 and 35 to the buyer. Raising a count without moving these
 * offsets would make an account's listing repeat one of the town's.
 */
const rentals = () => [
  ...times(28, flatToLet),
  ...times(10, roomToLet),
  ...times(8, (at) => premisesListing('rent', 'shop', at)),
  ...times(7, (at) => premisesListing('rent', 'office', at)),
  ...times(4, (at) => premisesListing('rent', 'plant', at)),
  ...times(4, (at) => premisesListing('rent', 'warehouse', at)),
  ...times(3, (at) => premisesListing('rent', 'parking', at)),
  ...times(2, (at) => premisesListing('rent', 'land', at)),
  ...states.map((status, at) => assignTo(flatToLet(at + 28), seller, status)),
  ...states.map((status, at) => assignTo(premisesListing('rent', at % 2 ? 'office' : 'shop', at + 8), seller, status, true)),
  assignTo(flatToLet(34), buyer, 2),
  assignTo(flatToLet(35), buyer, 5),
]

const soldStates: Listing['status'][] = [2, 0, 1, 4, 5]

/**
 * The same numbering applies here: homes 0 to 25 are the town's, 26 to 30 the seller's and 31 the
 * buyer's.
 */
const sales = () => [
  ...times(26, homeForSale),
  ...times(6, (at) => premisesListing('sale', 'shop', at)),
  ...times(6, (at) => premisesListing('sale', 'office', at)),
  ...times(2, (at) => premisesListing('sale', 'plant', at)),
  ...times(2, (at) => premisesListing('sale', 'warehouse', at)),
  ...times(3, (at) => premisesListing('sale', 'parking', at)),
  premisesListing('sale', 'land', 2),
  ...projects.map(newBuilding),
  ...soldStates.map((status, at) => assignTo(homeForSale(at + 26), seller, status)),
  ...soldStates.map((status, at) => assignTo(premisesListing('sale', at % 2 ? 'shop' : 'office', at + 6), seller, status, true)),
  assignTo(homeForSale(31), buyer, 2),
]

/**
 * A function rather than a constant, so each call builds its listings anew and a change to one
 * result does not show up in the next.
 */
export const demoRentals = () => spread(rentals(), 31)
export const demoSales = () => spread(sales(), 23)
