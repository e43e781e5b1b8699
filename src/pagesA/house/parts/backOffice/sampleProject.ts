export const buildingPictures = ['/static/house/sample_building1.png', '/static/house/sample_building2.png']

export const sampleProject = { name: '示例花园', phase: '一期' }

export const basicFacts = { '参考价：': '52700元/㎡', '开盘时间：': '2026/11/19', '交房时间：': '2028/11/19', '地址：': '示例路1号' }
