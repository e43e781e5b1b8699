import { getUsedCarUser, listUsedCarStoreCars } from '@/api/carStores'
import { needData, needList, type Id } from '@/core/request'
import { isDealer } from '../sellerStates'

/** Private sellers have none, and see their cars all the same. */
export async function findOwnStore(): Promise<Id> {
  const user = await needData(getUsedCarUser())
  return (isDealer(user) && user.businessId) || ''
}

/** The latest own car whose first picture this is. */
export async function findOwnCar(picture: string) {
  const query = { pageNum: 1, pageSize: 50, status: '', keyword: '', businessId: await findOwnStore() } as const
  return (await needList(listUsedCarStoreCars(query))).find(({ carPic }) => carPic === picture)
}
