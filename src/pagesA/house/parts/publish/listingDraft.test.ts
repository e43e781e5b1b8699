import { nextTick } from 'vue'
import { expect, test, vi } from 'vitest'
import { globalStore } from '@/core/store'
import * as feedback from '@/kit/feedback'
import { nav } from '@/kit/nav'
import { mount } from '~test/mountComponent'
import { newRentDraft, useListingDraft, useListingForm, type ListingDraft } from './listingDraft'
import { houseTipTable, tickedNames, toTagGroups } from './options'

test('A form and the page on top of it share one record, in both directions', async () => {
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
  // A picture arrives while the other page is shown.
  form.houseImgList = ['/a.png']
  await nextTick()
  expect([shown.element.textContent, part!.houseImgList]).toEqual(['可做饭,近地铁', ['/a.png']])
})

test.each([
  [['/pages/index/index', '/pagesA/house/add/rent/index', '/pagesA/house/add/houseCertify/index', '/x'], 'back', 2],
  [['/pagesA/house/add/houseTip/index'], 'redirect', '/pagesA/house/add/index'],
] as const)('After a reload a part of %j gives way to the form', (paths, way, where) => {
  globalStore.house.$reset()
  vi.spyOn(feedback, 'toast').mockReturnValue(undefined)
  vi.spyOn(nav, 'pages').mockReturnValue(paths.map((path) => ({ path, url: path, query: {} })))
  const go = vi.spyOn(nav, way).mockReturnValue(undefined as never)
  let part: unknown = 'unread'
  mount({ setup: () => void (part = useListingDraft()), render: () => null })
  expect([part, go.mock.calls]).toEqual([undefined, [[where]]])
})
