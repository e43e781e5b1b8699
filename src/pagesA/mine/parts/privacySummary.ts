/** The main points of the privacy policy. */
export interface Point {
  title: string
  memo: string
  img?: string
}

const icon = (name: string) => `/static/privacy_ico/${name}.png`

export const collected: Point[] = [
  { img: icon('Create_Account'), title: '创建账号', memo: '手机号码、账号名、密码' },
  { img: icon('Account_Additional_Features'), title: '账号附加功能', memo: '账号昵称、性别、居住地、个性签名' },
  { img: icon('personalization'), title: '个性化展示商品及服务', memo: '设备信息、服务日志信息' },
  { img: icon('transaction'), title: '交易履约', memo: '收货人姓名、收货地址、收货人联系电话' },
  { img: icon('SERVICE'), title: '客服服务', memo: '沟通、通信/账号信息、订单信息、联系方式' },
  { img: icon('Safety_risk_control'), title: '安全风控', memo: '设备信息、服务日志信息、会员信息、交易信息' },
]

export const permissions: Point[] = [
  { img: icon('positioning'), title: '位置', memo: '基于地理位置的服务、安全保障、推荐信息' },
  { img: icon('album'), title: '相册', memo: '评论分享、更换头像、与客服沟通提供相片' },
  { img: icon('microphone'), title: '麦克风', memo: '拍摄短视频、直播、与客服沟通' },
  { img: icon('address_book'), title: '通讯录', memo: '拨打客服电话' },
  { img: icon('storage'), title: '存储', memo: '保障客户端稳定运行' },
  { img: icon('phone_status'), title: '电话状态', memo: '展示兴趣的信息以及保障账户的使用安全' },
  { img: icon('camera'), title: '相机', memo: '拍摄照片用于评论或评价商品或拍摄短视频或直播' },
]

export const controls: Point[] = [
  { title: '删除记录', memo: '您可以在“我的-我的足迹”中删除浏览记录。' },
  { title: '关闭退订', memo: '您可以按短信中的提示回复退订，或通过短信提供的其他方式，不再接收商业性信息。' },
  { title: '筛选排序', memo: '您可以在搜索结果中使用“筛选”，按“销量”“价格”或“通用排序”查看不基于个人特征的结果。' },
  { title: '屏蔽商品', memo: '您可以长按推荐商品的图片，屏蔽该商品、相似商品或同类商品。' },
  { title: '管理广告', memo: '您可以联系官方客服，关闭或重新开启个性化广告。' },
]

export const recommendations: Point[] = [{ title: '管理推荐', memo: '您可以联系官方客服，关闭或重新开启个性化推荐。' }]

export const rights: Point[] = [
  {
    title: '注销账号',
    memo: '如需查阅、复制、更正、删除个人信息，撤回同意或注销账号，请查看隐私政策，或联系平台客服。',
  },
]
