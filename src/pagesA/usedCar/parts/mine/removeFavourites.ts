import { delUsedCarFavorites } from '@/api/cars'
import { isOk, type ApiResponse, type Id } from '@/core/request'

/** The server deletes one favourite per request. The first refusal ends the loop. */
export async function removeFavourites(ids: Id[]): Promise<ApiResponse> {
  let reply: ApiResponse = { data: null }
  for (const id of ids) {
    reply = await delUsedCarFavorites(id)
    if (!isOk(reply)) break
  }
  return reply
}
