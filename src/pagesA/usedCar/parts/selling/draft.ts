/** The car in the making: one record, on which all pages of the wizard work. The store holds it while one of them is open. */
import { onScopeDispose, reactive } from 'vue'
import type { CarForm } from '@/api/cars'
import type { Amount } from '@/api/values'
import { giveWay } from '@/components/form/giveWay'
import type { Id } from '@/core/request'
import { globalStore } from '@/core/store'
import { nav } from '@/kit/nav'

/** `id` is there once the platform has the car. */
export type CarDraft = Omit<CarForm, 'price'> & { id?: Id; price: Amount | null }

export type Step = 'saleCar' | 'saleCarFirst' | 'saleCarSecond' | 'saleCarThird'
const steps: Step[] = ['saleCar', 'saleCarFirst', 'saleCarSecond', 'saleCarThird']
const pageOf = (step: Step) => `/pagesA/usedCar/store/${step}`
const wizard = steps.map(pageOf)

export const newCar = (businessId?: Id): CarDraft => ({
  vin: '',
  carNumber: '',
  brandName: '',
  brandId: null,
  carId: null,
  series: '',
  year: '',
  color: '',
  seats: '',
  transmission: '',
  fuelType: '',
  structure: '',
  firstRegist: '',
  registEare: '',
  mileage: '',
  mileageImg: '',
  transfers: null,
  lastTransfers: '',
  strongInsuranceTime: '',
  accident: '',
  serviceHistory: '',
  maintenanceImg: '',
  insuranceImg: '',
  carImg: '',
  carPic: '',
  carVideo: '',
  price: null,
  bargaining: '',
  ...(businessId && { businessId }),
})

/** Nothing of it is left once the last page of the wizard has gone: the browser's way forward leads to an empty form. */
export function keepDraft(whenDropped?: () => void) {
  onScopeDispose(() => {
    if (nav.pages().some(({ path }) => wizard.includes(path))) return
    globalStore.usedCarSeller.setCarInfo(null)
    whenDropped?.()
  })
}

/** For the pages after the first. Opened without a car, as after a reload, they lead to the first one. */
export function useCarDraft(): CarDraft {
  keepDraft()
  const car = globalStore.usedCarSeller.usedCarSellerCarInfo as CarDraft | null
  if (car) return car
  giveWay('请先填写车辆基础信息', [pageOf('saleCar')], pageOf('saleCar'))
  return reactive(newCar())
}

export function openStep(step: Step, car: CarDraft) {
  globalStore.usedCarSeller.setCarInfo(car)
  nav.push(pageOf(step))
}

/** Back to the page that has opened the wizard. */
export function closeWizard() {
  const pages = nav.pages()
  const first = pages.findIndex(({ path }) => wizard.includes(path))
  nav.back(pages.length - first)
}
