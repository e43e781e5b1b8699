import { ref, watch, type Ref } from 'vue'
import { addUsedCarFavorite, delUsedCarFavorites, type UsedCar } from '@/api/cars'
import { useBusy } from '@/core/busy'
import { dataOf, isTaken, type Id } from '@/core/request'
import { toast } from '@/kit/feedback'

/** Whether the person keeps the car, and the star that changes it. */
export function useFavourite(car: Readonly<Ref<UsedCar | undefined>>) {
  const isFavourite = ref(false)
  /** The favourite's own id: it is taken out by this. */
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
    if (!favouriteId || !(await isTaken(delUsedCarFavorites(favouriteId)))) return
    isFavourite.value = false
    toast('取消收藏成功')
  }
  const [toggle] = useBusy(async () => {
    if (car.value) await (isFavourite.value ? remove() : add(car.value))
  })
  return { isFavourite, toggle }
}
