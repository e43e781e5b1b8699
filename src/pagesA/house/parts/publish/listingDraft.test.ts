import { nextTick } from 'vue'
import { expect, test, vi } from 'vitest'
import { globalStore } from '@/core/store'
import * as feedback from '@/kit/feedback'
import { nav } from '@/kit/nav'
import { mount } from '~test/mountComponent'
import { newRentDraft, useListingDraft, useListingForm, type ListingDraft } from './listingDraft'
import { houseTipTable, tickedNames, toTagGroups } from './options'

test('a form and the page opened from it share one draft', async () => {
  let form!: ListingDraft
  let part: ListingDraft | undefined
  const shown = mount({
    setup() {
      form = useListingForm(newRentDraft())
      return () => `${tickedNames(form.houseTipList)}`
    },
  })
  mount({ setup: () => void (part = useListingDraft()), render: () => null })
  part!.houseTipList = toTagGroups(houseTipTable[1], ['近地铁'])
  part!.houseTipList[0]!.list[3]!.select = true
  // An upload finishes while the other page is open.
  form.houseImgList = ['/a.png']
  await nextTick()
  expect([shown.element.textContent, part!.houseImgList]).toEqual(['可做饭,近地铁', ['/a.png']])
})

test.each([
  [['/pages/index/index', '/pagesA/house/add/rent/index', '/pagesA/house/add/houseCertify/index', '/x'], 'back', 2],
  [['/pagesA/house/add/houseTip/index'], 'redirect', '/pagesA/house/add/index'],
] as const)('after a reload, a page opened from the form leads back to it (history: %j)', (paths, way, where) => {
  globalStore.house.$reset()
  vi.spyOn(feedback, 'toast').mockReturnValue(undefined)
  vi.spyOn(nav, 'pages').mockReturnValue(paths.map((path) => ({ path, url: path, query: {} })))
  const go = vi.spyOn(nav, way).mockReturnValue(undefined as never)
  let part: unknown = 'unread'
  mount({ setup: () => void (part = useListingDraft()), render: () => null })
  expect([part, go.mock.calls]).toEqual([undefined, [[where]]])
})
