import { demoPictures } from '../../demoPictures'
import { table } from '../../records'
import { demoTown } from '../localShops/nearby'
import { demoUser } from '../people/records'
import type { LocalShop } from '../localShops/records'

export const lifeShops = table<LocalShop>('lifeShops', () => [
  { ownerId: demoUser.seller, businessName: '林夏家政服务', logoPic: demoPictures.shops[31]!, businessType: '1', isAuditing: 2, ...demoTown },
])
