import { getUsedCarUser, listUsedCarStoreCars } from '@/api/carStores'
import { needData, needList, type Id } from '@/core/request'
import { isDealer } from '../sellerStates'

/** Private sellers have no store. Their cars are listed with an empty id. */
export async function findOwnStoreId(): Promise<Id> {
  const user = await needData(getUsedCarUser())
  return (isDealer(user) && user.businessId) || ''
}

/** The user's latest car with this as its first picture. */
export async function findOwnCar(picture: string) {
  const query = { pageNum: 1, pageSize: 50, status: '', keyword: '', businessId: await findOwnStoreId() } as const
  return (await needList(listUsedCarStoreCars(query))).find(({ carPic }) => carPic === picture)
}
