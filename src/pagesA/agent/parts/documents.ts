/** Identity documents accepted for an agent application. */
export const documents = [
  { id: 1, name: '身份证', front: '/static/agent/CHNIdFront.png', back: '/static/agent/CHNIdBack.png' },
  { id: 2, name: '港澳居民通行证', front: '/static/agent/HKMacaoIdFront.png', back: '/static/agent/HKMacaoIdBack.png' },
  { id: 3, name: '台湾居民通行证', front: '/static/agent/TaiwanIdFront.png', back: '/static/agent/TaiwanIdBack.png' },
]

/** What the upload page returns: the URLs of both photos. */
export interface DocumentPictures {
  front: string
  back: string
}
