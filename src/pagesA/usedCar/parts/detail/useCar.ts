import { computed, ref, shallowRef, watch } from 'vue'
import { getUsedCar } from '@/api/cars'
import { getUsedCarStore, getUsedCarUserInfo, type UsedCarStore } from '@/api/carStores'
import { useLoaded } from '@/core/loaded'
import { dataOf, needData, type Id } from '@/core/request'
import { maskWhile } from '@/kit/feedback'
import { callPhone } from '../callPhone'

/** Loads a car, its store if it has one, and the buyer's own phone number. */
export function useCar(carId: Id) {
  const loaded = useLoaded(() => needData(getUsedCar(carId)))
  const car = loaded.data
  /** Private sellers have no store. */
  const storeId = computed(() => car.value?.businessId || undefined)
  const isOnSale = computed(() => Number(car.value?.status ?? 1) === 1)
  /** Null when it could not be loaded. */
  const store = shallowRef<UsedCarStore | null>()
  const accountPhone = ref('')

  async function loadStore() {
    if (!storeId.value) return
    store.value = undefined
    store.value = (await dataOf(getUsedCarStore(storeId.value))) ?? null
  }
  async function loadAccount() {
    accountPhone.value = (await dataOf(getUsedCarUserInfo(), { quiet: true }))?.phonenumber ?? ''
  }
  watch(car, () => {
    if (!storeId.value) return
    void loadStore()
    void loadAccount()
  })

  async function callStore() {
    if (!store.value) await maskWhile(loadStore())
    if (store.value) await callPhone(store.value.phone)
  }
  return { loaded, car, isOnSale, storeId, store, loadStore, accountPhone, callStore }
}
