/** Documents that the platform publishes as pictures on its file host. */
import { appSettings } from '@/core/settings'

const { documentPictures } = appSettings
const addressOf = (name: string) => documentPictures && `${documentPictures}/${name}.png`

export const feeStandard = addressOf('fees')

export const licences = [
  '网络经营文化许可证',
  '仅销售预包装食品经营者备案信息采集表',
  '互联网药品信息服务资格证书',
  '网络食品交易主体备案凭证',
  '仅销售预包装视频经营者备案信息变更表',
  '中华人民共和国增值电信业务经营许可证',
  '营业执照',
].map((name, at) => ({ name, url: addressOf(`licence-${at + 1}`) }))
