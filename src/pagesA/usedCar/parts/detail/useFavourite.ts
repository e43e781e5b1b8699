import { ref, watch, type Ref } from 'vue'
import { addUsedCarFavorite, delUsedCarFavorites, type UsedCar } from '@/api/cars'
import { useBusy } from '@/core/busy'
import { dataOf, succeeds, type Id } from '@/core/request'
import { toast } from '@/kit/feedback'

/**
 * Whether the car is one of the user's favourites, and the function that changes it. `reload` loads the car again, if the
 * favourite is already gone.
 */
export function useFavourite(car: Readonly<Ref<UsedCar | undefined>>, reload: () => unknown) {
  const isFavourite = ref(false)
  /** Id of the favourite, which is needed for removing it. */
  let favouriteId: Id | null | undefined
  watch(car, () => {
    isFavourite.value = Number(car.value?.isFavorite) === 1
    favouriteId = car.value?.favoriteId
  })

  async function add({ id, series, businessId }: UsedCar) {
    const added = await dataOf(addUsedCarFavorite({ prodId: id, prodName: series, shopI: businessId }))
    if (added === undefined) return
    favouriteId = added
    isFavourite.value = true
    toast('收藏成功')
  }
  async function remove() {
    if (!favouriteId || !(await succeeds(delUsedCarFavorites(favouriteId), reload))) return
    isFavourite.value = false
    toast('取消收藏成功')
  }
  const [toggle] = useBusy(async () => {
    if (car.value) await (isFavourite.value ? remove() : add(car.value))
  })
  return { isFavourite, toggle }
}
