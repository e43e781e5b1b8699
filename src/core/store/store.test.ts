import { expect, test } from 'vitest'
import { computed } from 'vue'
import { globalStore } from '.'

test('updates views when root fields or modules change', () => {
  const shown = computed(() => [globalStore.mapDataUrl.address, globalStore.takeout.addressInfo.address])
  expect(shown.value).toEqual([undefined, undefined])
  globalStore.mapDataUrl = { type: '1', address: '人民路' }
  globalStore.takeout.setAddressInfo({ address: '中山路' })
  expect(shown.value).toEqual(['人民路', '中山路'])
  globalStore.mapDataUrl.address = '解放路'
  expect(shown.value[0]).toBe('解放路')
})
