/** Texts about a car's photos and video, for the form and for the page that shows them. */
export const mediaGroups = {
  maintenanceImg: { label: '维保记录(可选填)', note: '此项可选填，若没有维保记录可不填。' },
  insuranceImg: { label: '出险记录(可选填)', note: '此项可选填，若没有出险记录可不填。' },
  carImg: {
    label: '车辆照片',
    note: '车辆照需含有正前方照、正后方照、左侧面照、右侧面照、左前45°照、右前45°照、驾驶位照、后排照片、仪表盘/中控、车架号、内饰细节（发动机舱、底盘可选拍）等内容',
  },
} as const

export const videoTexts = { label: '车辆视频', note: '车辆视频需拍摄超过1分的视频，且环绕车身一周。' }
