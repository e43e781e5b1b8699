/**
 * Passes a picked place to older forms, which open the location picker with their own route as `url`. The table defines how each
 * of them receives the place. Other forms use `nav.ask<MapPlace>('/pagesA/map/app')`.
 */
import { applicationDrafts } from '@/components/localConsole/application/applicationDrafts'
import { draftKeys } from '@/core/drafts'
import { positionOf, type MapPlace } from '@/core/mapService'
import { globalStore } from '@/core/store'
import { bus } from '@/kit/bus'
import type { Position } from '@/kit/device'
import { buildUrl, nav, pathOf } from '@/kit/nav'
import { storage } from '@/kit/storage'

export interface PickedPlace {
  place: MapPlace
  /** Picked in the middle of the map, in the list below it, or on the search page. */
  from: 'map' | 'nearby' | 'search'
  /** The region shown on the page. */
  province?: string
  city?: string
}

type Wording = 'address' | 'name' | 'both'
/** Which text describes a place, depending on where it was picked. */
type Wordings = Record<PickedPlace['from'], Wording>

const sameWording = (wording: Wording): Wordings => ({ map: wording, nearby: wording, search: wording })

interface Caller {
  wordings?: Wordings
  receive: (place: MapPlace, text: string, position: Position) => void
}

const storeForForm: Caller['receive'] = (_, name, { latitude, longitude }) =>
  storage.set(draftKeys.formPlace, { name, latitude, longitude })

const storeInApplication =
  (draftName: keyof typeof applicationDrafts): Caller['receive'] =>
  (_, address, position) => {
    applicationDrafts[draftName] = { ...applicationDrafts[draftName], ...position, address }
  }

/** Returns the place that was picked for a form, and removes it. For forms that are shown again. */
export function takeStoredPlace() {
  const place = storage.get<Position & { name: string }>(draftKeys.formPlace)
  storage.remove(draftKeys.formPlace)
  return place
}

const callers: Record<string, Caller> = {
  '/pagesA/live/publish/releaseStatus': { wordings: { map: 'address', nearby: 'both', search: 'name' }, receive: storeForForm },
  '/pagesA/mine/editorAddress': { wordings: { map: 'address', nearby: 'both', search: 'both' }, receive: storeForForm },
  '/pagesA/takeout/dish/index': { receive: (place) => bus.emit('takeoutReceiveAddressChange', place) },
  '/pagesA/takeout/index': {
    wordings: sameWording('name'),
    receive(_, address, { latitude, longitude }) {
      globalStore.takeout.setAddressInfo({ longitude, latitude, address })
      bus.emit('takeoutIndexLocation')
    },
  },
  '/pagesA/takeoutSeller/createStore/personApplyStore': {
    wordings: { map: 'both', nearby: 'both', search: 'name' },
    receive: storeInApplication('takeoutSeller'),
  },
  '/pagesA/lifeServicesSeller/createStore/applyStore': {
    wordings: sameWording('both'),
    receive: storeInApplication('lifeServicesSeller'),
  },
  '/pagesA/usedCar/applyStore': { receive: (place) => bus.emit('getStreet', place) },
}

const describePlace = ({ name, address }: MapPlace, wording: Wording) => ({ name, address, both: address + (name ?? '') })[wording]

/** The place in the format of the remaining forms, which read it from their query. */
const toMapPick = ({ place, from, province = '', city = '' }: PickedPlace) =>
  from === 'search'
    ? { ...positionOf(place), activeAddress: place.name, city, address: place.address, type: '2' as const }
    : { ...positionOf(place), addressParams: province + city, address: describePlace(place, 'both'), type: '1' as const }

const WAREHOUSE = '/pagesA/warehouse/index'
/** Forms that the picker has replaced on the page stack. */
const replacedForms = ['/pagesA/mine/releaseStatus', '/pagesA/warehouse/applicationInfomation']

/** Passes the place to the form and closes the picker, together with its search page. */
export function returnPickedPlace(url: string, picked: PickedPlace) {
  const pickerPages = picked.from === 'search' ? 2 : 1
  const route = pathOf(url)
  const caller = callers[route]
  if (route === WAREHOUSE) {
    const pick = toMapPick(picked)
    globalStore.mapDataUrl = pick
    nav.switchTab(buildUrl(url, pick))
  } else if (caller) {
    const { place, from } = picked
    caller.receive(place, describePlace(place, caller.wordings?.[from] ?? 'name'), positionOf(place))
    nav.back(pickerPages)
  } else {
    // The form is opened again. If its earlier instance is still below, it is closed together with the picker.
    const isBelow = nav.pages().at(-1 - pickerPages)?.path === route
    const pagesToClose = pickerPages - 1 + Number(isBelow)
    if (pagesToClose) nav.back(pagesToClose)
    nav.redirect(url, toMapPick(picked))
  }
}

/** Called before the picker closes without a place. Reopens a form that the picker has replaced, and returns true if it did. */
export function reopenForm(url: string): boolean {
  if (pathOf(url) === WAREHOUSE) return nav.switchTab(url)
  return replacedForms.includes(pathOf(url)) && nav.redirect(url, { type: '1' })
}
