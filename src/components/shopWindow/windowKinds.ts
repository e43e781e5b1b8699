import { iconCircleOutlined } from '@/core/pictures'

/** What differs between the two kinds of shop windows. */
export interface WindowKind {
  isLive: boolean
  /** The path of its pages. */
  folder: string
  name: string
  addText: string
  /** The toast after goods were added. The picture is shown above the text. */
  addedToast: [text: string, picture?: string]
  /** The key by which the search page knows the goods in this window. */
  searchTarget: string
}

/** The goods that a streamer sells in one live stream. Until the stream is created, they are kept in a draft on the device. */
export const liveWindow: WindowKind = {
  isLive: true,
  folder: '/pagesA/live/shopwindow/',
  name: '小黄车',
  addText: '加小黄车',
  addedToast: ['添加成功'],
  searchTarget: 'liveShopwindowSelection',
}

/** The goods that a user recommends on their profile and in short videos. */
export const ownWindow: WindowKind = {
  isLive: false,
  folder: '/pagesA/mine/shopwindow/',
  name: '橱窗',
  addText: '加入橱窗',
  addedToast: ['操作成功', iconCircleOutlined],
  searchTarget: 'shopwindowSelection',
}
