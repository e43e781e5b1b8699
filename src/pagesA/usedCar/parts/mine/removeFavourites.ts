import { delUsedCarFavorites } from '@/api/cars'
import { isOk, type ApiResponse, type Id } from '@/core/request'

/** The server takes one at a time; the first that it refuses ends it. */
export async function removeFavourites(ids: Id[]): Promise<ApiResponse> {
  let reply: ApiResponse = { data: null }
  for (const id of ids) {
    reply = await delUsedCarFavorites(id)
    if (!isOk(reply)) break
  }
  return reply
}
