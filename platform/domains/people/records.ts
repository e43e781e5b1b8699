import { scryptSync, randomBytes, timingSafeEqual } from 'node:crypto'
import { demoPictures } from '../../demoPictures'
import { table } from '../../records'

/** An account. Domains keep further data about a user in their own tables. */
export interface User {
  id: number
  /** The code that the user passes on to invite others. */
  userCode: string
  userName: string
  nickName: string
  avatar: string
  /** Empty until a number is bound. */
  phone: string
  /** Empty for accounts created by WeChat or SMS login, until a password is set. */
  passwordHash: string
  inviterId: number
  point: number
  realName?: { trueName: string; card: string; phone: string; pictures: string[] }
  /** Present while the minor mode is on. */
  minorMode?: { phone: string; passwordHash: string; age: number }
  /** Whether the user has answered the question about the minor mode. */
  hasAnsweredMinorPrompt?: boolean
  createdAt: number
  /** "0" male, "1" female. */
  sex?: string
  /** "1990-03-07". */
  birthday?: string
  /** What the profile shows: "1" the age, "2" the star sign. */
  constellation?: string
  address?: string
  remark?: string
  introduce?: string
  background?: string
}

export interface SmsCode {
  /** The phone number, so that a new code replaces the previous one. */
  id: string
  code: string
  endsAt: number
}

export interface BankCard {
  id: number
  userId: number
  bank: string
  number: string
  subBranch: string
  phone: string
}

export interface WechatAccount {
  /** The openid. */
  id: string
  /** 0 until a phone is bound. */
  userId: number
}

/** The accounts that have signed in on a device, which can switch between them without a password. */
export interface Device {
  id: string
  userIds: number[]
}

const digest = (password: string, salt: string) => scryptSync(password, salt, 32, { N: 1024 })

export function hashPassword(password: string): string {
  const salt = randomBytes(12).toString('base64url')
  return `${salt}.${digest(password, salt).toString('base64url')}`
}

export function isCorrectPassword(password: string, hash: string): boolean {
  const [salt, stored] = hash.split('.')
  return !!salt && !!stored && timingSafeEqual(digest(password, salt), Buffer.from(stored, 'base64url'))
}

export const demoPassword = 'orvane123'
let demoHash = ''

/** The demo accounts, with what each one is for. */
export const demoAccounts = [
  { phone: '13800000001', userName: 'linxia', nickName: '林夏', about: 'a buyer who owns every kind of store' },
  { phone: '13800000002', userName: 'chenmo', nickName: '陈默', about: 'a plain buyer' },
  { phone: '13800000003', userName: 'xinyonghu', nickName: '新来的朋友', about: 'a new user' },
]

/** Ids of the demo accounts, for demo records of other domains. */
export const demoUser = { seller: 1, buyer: 2, newcomer: 3 }

/** The other demo users, who write reviews, posts and messages. */
const simulatedNames = ['周小棠', '吴一帆', '郑晓北', '何以宁', '许知远方', '苏木', '江澄', '沈听雨', '唐果果', '白露']
/** The account that the QR code on the page "联系客服" leads to. */
export const customerServiceId = demoUser.newcomer + simulatedNames.length + 1
export const isSimulatedAccount = ({ id }: Pick<User, 'id'>) => id > demoUser.newcomer && id < customerServiceId

const introductions = [
  '一个爱做饭的人。', '城市夜骑，欢迎同路。', '养了两只猫，它们不太听话。', '手作和旧物。', '带着相机坐火车。',
  '种花、养草、晒太阳。', '喝茶，也聊茶。', '听歌跳舞，专治不开心。', '好吃的都在这里。', '慢慢来，比较快。',
] // prettier-ignore

export const users = table<User>('users', ({ schedule }) => {
  demoHash ||= hashPassword(demoPassword)
  const person = { inviterId: 0, createdAt: schedule.now() }
  return [
    ...demoAccounts.map(({ phone, userName, nickName }, index) => ({
      ...person,
      phone,
      userName,
      nickName,
      // A woman, a man, and a boy.
      avatar: demoPictures.avatars[[1, 0, 2][index]!]!,
      userCode: `OR10000${index + 1}`,
      passwordHash: demoHash,
      point: [15_200, 860, 0][index] ?? 0,
      hasAnsweredMinorPrompt: index < 2,
      ...[
        { sex: '1', birthday: '1990-03-07', constellation: '2', address: '浙江省杭州市西湖区', introduce: '开一家小店，拍一点生活。' },
        {
          sex: '0',
          birthday: '1995-11-18',
          constellation: '1',
          address: '浙江省杭州市',
          introduce: '周末不是在山上，就是在去山上的路上。',
        },
      ][index],
      ...(index === 0 && {
        realName: { trueName: '林夏', card: '330106199003070028', phone, pictures: [] },
      }),
    })),
    ...simulatedNames.map((nickName, index) => ({
      ...person,
      phone: '',
      userName: `neighbour${index + 1}`,
      nickName,
      avatar: demoPictures.avatars[index + 4]!,
      userCode: `OR2000${String(index + 1).padStart(2, '0')}`,
      passwordHash: '',
      point: 100,
      sex: String(index % 2),
      birthday: `${1986 + index}-0${(index % 9) + 1}-1${index}`,
      constellation: String((index % 2) + 1),
      introduce: introductions[index],
    })),
    {
      ...person,
      id: customerServiceId,
      phone: '',
      userName: 'orvane',
      nickName: 'Orvane官方客服',
      avatar: '/static/logo.png',
      userCode: 'OR300001',
      passwordHash: '',
      point: 0,
      introduce: '每天8:00至22:00，客服电话400-000-0000',
    },
  ]
})

export const smsCodes = table<SmsCode>('smsCodes')
export const bankCards = table<BankCard>('bankCards', () => [
  { userId: demoUser.seller, bank: '招商银行', number: '6225880100001234', subBranch: '杭州西湖支行', phone: '13800000001' },
])
export const wechatAccounts = table<WechatAccount>('wechatAccounts')
export const devices = table<Device>('devices')
