import { iconCircleOutlined } from '@/core/pictures'

/** In what the two windows differ. */
export interface WindowKind {
  isLive: boolean
  /** Where its pages lie. */
  folder: string
  name: string
  addText: string
  /** Said when goods have come in, with a picture above the text or without. */
  added: [text: string, picture?: string]
  /** What the search page calls the goods in it. */
  searchTarget: string
}

/** What a streamer sells in one live. Before the live exists, its goods wait in a draft on the device. */
export const liveWindow: WindowKind = {
  isLive: true,
  folder: '/pagesA/live/shopwindow/',
  name: '小黄车',
  addText: '加小黄车',
  added: ['添加成功'],
  searchTarget: 'liveShopwindowSelection',
}

/** What a user recommends on the profile and in short videos. */
export const ownWindow: WindowKind = {
  isLive: false,
  folder: '/pagesA/mine/shopwindow/',
  name: '橱窗',
  addText: '加入橱窗',
  added: ['操作成功', iconCircleOutlined],
  searchTarget: 'shopwindowSelection',
}
