/**
 * The draft of a car that is being put up for sale. All pages of the wizard share one record, which `globalStore` holds while one
 * of them is open.
 */
import { onScopeDispose, reactive } from 'vue'
import type { CarForm } from '@/api/cars'
import type { Amount } from '@/api/values'
import { returnToForm } from '@/components/form/returnToForm'
import type { Id } from '@/core/request'
import { globalStore } from '@/core/store'
import { nav } from '@/kit/nav'

/** `id` is set once the server has the car. */
export type CarDraft = Omit<CarForm, 'price'> & { id?: Id; price: Amount | null }

export type Step = 'saleCar' | 'saleCarFirst' | 'saleCarSecond' | 'saleCarThird'
const steps: Step[] = ['saleCar', 'saleCarFirst', 'saleCarSecond', 'saleCarThird']
const pageOf = (step: Step) => `/pagesA/usedCar/store/${step}`
const wizardPages = steps.map(pageOf)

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

/** Clears the draft when the last page of the wizard closes. Going forward in the browser then opens an empty form. */
export function clearDraftOnExit(onCleared?: () => void) {
  onScopeDispose(() => {
    if (nav.pages().some(({ path }) => wizardPages.includes(path))) return
    globalStore.usedCarSeller.setCarInfo(null)
    onCleared?.()
  })
}

/** For the pages after the first. Without a draft, as after a reload, they lead back to the first page. */
export function useCarDraft(): CarDraft {
  clearDraftOnExit()
  const car = globalStore.usedCarSeller.usedCarSellerCarInfo as CarDraft | null
  if (car) return car
  returnToForm('请先填写车辆基础信息', [pageOf('saleCar')], pageOf('saleCar'))
  return reactive(newCar())
}

export function openStep(step: Step, car: CarDraft) {
  globalStore.usedCarSeller.setCarInfo(car)
  nav.push(pageOf(step))
}

/** Goes back to the page that opened the wizard. */
export function closeWizard() {
  const pages = nav.pages()
  const first = pages.findIndex(({ path }) => wizardPages.includes(path))
  nav.back(pages.length - first)
}
