import { expect, test } from 'vitest'
import type { SellerSku } from '@/api/storeGoods'
import { findError } from '@/components/form/formCheck'
import { readUnit, unitRules, writeUnit } from './unit'

const sku: SellerSku = {
  skuId: 9,
  properties: '3:12;',
  skuName: '红',
  prodName: '草帽',
  price: '99.5',
  livePrice: '',
  livePriceDistribute: '80',
  actualStocks: '10',
  stocks: '10',
  changeNum: 4,
  earlyWarningNum: '2',
}

test.each([
  [{ skuName: ' ' }, '请填写规格名称'],
  [{ actualStocks: '12.5' }, '请输入正确的库存量'],
  [{ actualStocks: '-3' }, '请输入正确的库存量'],
  [{ earlyWarningNum: '' }, '请输入正确的预警量'],
  [{ price: '' }, '请输入正确的商品价格'],
  [{ price: '0.' }, undefined],
  [{ volume: '0.0012' }, undefined],
  [{ weight: '1.2.3' }, '请输入正确的商品重量'],
])('validates a unit with %o: %s', (typed, message) => {
  expect(findError({ ...readUnit(sku, true), ...typed }, unitRules)?.message).toBe(message)
})

test('counts the change in stock from the value that the form started with', () => {
  const written = writeUnit(sku, { ...readUnit(sku, true), actualStocks: '4', partyCode: 'A-1' })
  expect(written).toEqual({
    ...sku,
    price: 99.5,
    livePrice: 0,
    weight: 0,
    volume: 0,
    earlyWarningNum: 2,
    actualStocks: 4,
    stocks: 4,
    changeNum: -6,
    partyCode: 'A-1',
    pic: '',
  })
  const { actualStocks: _stock, ...uncounted } = sku
  expect(writeUnit(uncounted as SellerSku, { ...readUnit(sku, true), actualStocks: '4' })).toMatchObject({ changeNum: 4 })
  const { skuId: _, ...unsaved } = sku
  expect(writeUnit(unsaved as SellerSku, readUnit(sku, false))).toMatchObject({ skuId: '', livePrice: '', changeNum: 0 })
})
