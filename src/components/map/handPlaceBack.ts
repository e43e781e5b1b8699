/**
 * How a picked place reaches the older forms, which open the location picker with their own route as `url`: the table
 * says how each wants it. Others use `nav.ask<MapPlace>('/pagesA/map/app')`.
 */
import { keptApplications } from '@/components/localConsole/application/keptApplication'
import { draftKeys } from '@/core/drafts'
import { positionOf, type MapPlace } from '@/core/mapService'
import { globalStore } from '@/core/store'
import { bus } from '@/kit/bus'
import type { Position } from '@/kit/device'
import { buildUrl, nav, pathOf } from '@/kit/nav'
import { storage } from '@/kit/storage'

export interface PickedPlace {
  place: MapPlace
  /** In the middle of the map, in the list below it, or on the search page. */
  from: 'map' | 'nearby' | 'search'
  /** The region that the page shows. */
  province?: string
  city?: string
}

type Wording = 'address' | 'name' | 'both'
/** The text that stands for a place, by where it was found. */
type Wordings = Record<PickedPlace['from'], Wording>

const always = (wording: Wording): Wordings => ({ map: wording, nearby: wording, search: wording })

interface Caller {
  words?: Wordings
  hand: (place: MapPlace, text: string, position: Position) => void
}

const leaveForForm: Caller['hand'] = (_, name, { latitude, longitude }) => storage.set(draftKeys.formPlace, { name, latitude, longitude })

const leaveForApplication =
  (kept: keyof typeof keptApplications): Caller['hand'] =>
  (_, address, position) => {
    keptApplications[kept] = { ...keptApplications[kept], ...position, address }
  }

/** For a form that shows again: the place that was picked for it in the meantime. */
export function takePlaceForForm() {
  const place = storage.get<Position & { name: string }>(draftKeys.formPlace)
  storage.remove(draftKeys.formPlace)
  return place
}

const callers: Record<string, Caller> = {
  '/pagesA/live/publish/releaseStatus': { words: { map: 'address', nearby: 'both', search: 'name' }, hand: leaveForForm },
  '/pagesA/mine/editorAddress': { words: { map: 'address', nearby: 'both', search: 'both' }, hand: leaveForForm },
  '/pagesA/takeout/dish/index': { hand: (place) => bus.emit('takeoutReceiveAddressChange', place) },
  '/pagesA/takeout/index': {
    words: always('name'),
    hand(_, address, { latitude, longitude }) {
      globalStore.takeout.setAddressInfo({ longitude, latitude, address })
      bus.emit('takeoutIndexLocation')
    },
  },
  '/pagesA/takeoutSeller/createStore/personApplyStore': {
    words: { map: 'both', nearby: 'both', search: 'name' },
    hand: leaveForApplication('takeoutSeller'),
  },
  '/pagesA/lifeServicesSeller/createStore/applyStore': {
    words: always('both'),
    hand: leaveForApplication('lifeServicesSeller'),
  },
  '/pagesA/usedCar/applyStore': { hand: (place) => bus.emit('getStreet', place) },
}

const wordPlace = ({ name, address }: MapPlace, wording: Wording) => ({ name, address, both: address + (name ?? '') })[wording]

/** The place for the other forms, which read it from their query. */
const toMapPick = ({ place, from, province = '', city = '' }: PickedPlace) =>
  from === 'search'
    ? { ...positionOf(place), activeAddress: place.name, city, address: place.address, type: '2' as const }
    : { ...positionOf(place), addressParams: province + city, address: wordPlace(place, 'both'), type: '1' as const }

const WAREHOUSE = '/pagesA/warehouse/index'
/** Forms that have given their place on the stack to the picker. */
const replacedForms = ['/pagesA/mine/releaseStatus', '/pagesA/warehouse/applicationInfomation']

/** Hands the place over and leaves the picker, from the search page also the page below it. */
export function handPlaceBack(url: string, picked: PickedPlace) {
  const pickerPages = picked.from === 'search' ? 2 : 1
  const route = pathOf(url)
  const caller = callers[route]
  if (route === WAREHOUSE) {
    const pick = toMapPick(picked)
    globalStore.mapDataUrl = pick
    nav.switchTab(buildUrl(url, pick))
  } else if (caller) {
    const { place, from } = picked
    caller.hand(place, wordPlace(place, caller.words?.[from] ?? 'name'), positionOf(place))
    nav.back(pickerPages)
  } else {
    // The form opens anew. Its earlier self, when it is still there, goes with the picker.
    const isBelow = nav.pages().at(-1 - pickerPages)?.path === route
    const surplus = pickerPages - 1 + Number(isBelow)
    if (surplus) nav.back(surplus)
    nav.redirect(url, toMapPick(picked))
  }
}

/** Before the picker closes without a place: forms that it has replaced open again. True when one does. */
export function reopenForm(url: string): boolean {
  if (pathOf(url) === WAREHOUSE) return nav.switchTab(url)
  return replacedForms.includes(pathOf(url)) && nav.redirect(url, { type: '1' })
}
