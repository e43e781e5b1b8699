/**
 * How a picked place reaches the form that asked for it. The form opens the location picker with its own
 * route as `url`; the first entry whose text is in that route says how the form wants the place.
 */
import { positionOf, type MapPlace } from '@/core/mapService'
import { globalStore } from '@/core/store'
import { bus } from '@/kit/bus'
import type { Position } from '@/kit/device'
import { buildUrl, nav } from '@/kit/nav'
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
  route: string
  words?: Wordings
  hand: (place: MapPlace, text: string, position: Position) => void
}

const FORM_PLACE = 'publishAddressInfo'

const leaveForForm: Caller['hand'] = (_, name, { latitude, longitude }) =>
  storage.set(FORM_PLACE, { name, latitude, longitude })

/** For a form that shows again: the place that was picked for it in the meantime. */
export function takePlaceForForm() {
  const place = storage.get<Position & { name: string }>(FORM_PLACE)
  storage.remove(FORM_PLACE)
  return place
}

const callers: Caller[] = [
  { route: '/live/publish/releaseStatus', words: { map: 'address', nearby: 'both', search: 'name' }, hand: leaveForForm },
  { route: '/mine/editorAddress', words: { map: 'address', nearby: 'both', search: 'both' }, hand: leaveForForm },
  { route: 'takeout/dish/index', hand: (place) => bus.emit('takeoutReceiveAddressChange', place) },
  {
    route: 'takeout/index',
    words: always('name'),
    hand(_, address, { latitude, longitude }) {
      globalStore.takeout.setAddressInfo({ longitude, latitude, address })
      bus.emit('takeoutIndexLocation')
    },
  },
  {
    route: 'takeoutSeller/createStore',
    words: { map: 'both', nearby: 'both', search: 'name' },
    hand: (_, address, position) =>
      globalStore.takeoutSeller.setOpenStoreInfo({ ...globalStore.takeoutSeller.OpenStoreInfo, ...position, address }),
  },
  {
    route: 'lifeServicesSeller/createStore',
    words: always('both'),
    hand: (_, address, position) =>
      globalStore.lifeServicesSeller.setOpenStoreInfo({
        ...globalStore.lifeServicesSeller.OpenStoreInfo,
        ...position,
        address,
      }),
  },
  { route: 'usedCar/applyStore', hand: (place) => bus.emit('getStreet', place) },
]

const wordPlace = ({ name, address }: MapPlace, wording: Wording) =>
  ({ name, address, both: address + (name ?? '') })[wording]

/** The place for the other forms, which read it from their query. */
const toMapPick = ({ place, from, province = '', city = '' }: PickedPlace) =>
  from === 'search'
    ? { ...positionOf(place), activeAddress: place.name, city, address: place.address, type: '2' as const }
    : { ...positionOf(place), addressParams: province + city, address: wordPlace(place, 'both'), type: '1' as const }

const isWarehouse = (url: string) => url.includes('warehouse/index')

/** Hands the place over and leaves the picker, from the search page also the page below it. */
export function handPlaceBack(url: string, picked: PickedPlace) {
  const pickerPages = picked.from === 'search' ? 2 : 1
  const caller = callers.find(({ route }) => url.includes(route))
  if (isWarehouse(url)) {
    const pick = toMapPick(picked)
    globalStore.mapDataUrl = pick
    nav.switchTab(buildUrl(url, pick))
  } else if (caller) {
    const { place, from } = picked
    caller.hand(place, wordPlace(place, caller.words?.[from] ?? 'name'), positionOf(place))
    nav.back(pickerPages)
  } else {
    // The form opens anew. Its earlier self, when it is still there, goes with the picker.
    const isBelow = nav.pages().at(-1 - pickerPages)?.path === url.replace(/\?.*/, '')
    const surplus = pickerPages - 1 + Number(isBelow)
    if (surplus) nav.back(surplus)
    nav.redirect(url, toMapPick(picked))
  }
}

/** Before the picker closes without a place: forms that it has replaced open again. True when one does. */
export function reopenForm(url: string): boolean {
  if (isWarehouse(url)) return nav.switchTab(url)
  return /mine\/releaseStatus|warehouse\/applicationInfomation/.test(url) && nav.redirect(url, { type: '1' })
}
