import { expect, test } from 'vitest'
import type { SellerGoods } from '@/api/storeGoods'
import { findError } from '@/components/form/formCheck'
import { findCommissionError, mallGoodsRules } from './goodsRules'
import { markAsVideo, readAddresses, readDescription, writeDescription, writePictures } from './media'
import { mediaPages } from './MediaEditor.vue'

const goods = {
  prodName: '草帽子',
  categoryName: '女装',
  skuList: [{}],
  address: '文苑路',
  price: '9.9',
  totalStocks: '1',
  commissionRatio: '0',
}

test.each([
  [{}, undefined],
  [{ prodName: '草帽' }, '商品名称长度在3-50个字符之间'],
  [{ prodName: '长'.repeat(50) }, undefined],
  [{ prodName: '长'.repeat(51) }, '商品名称长度在3-50个字符之间'],
  [{ skuList: [], address: '' }, '请选择商品规格'],
  [
    {
      skuList: [
        { price: '9.9', actualStocks: '1' },
        { price: '', actualStocks: '' },
      ],
    },
    '请完整且正确地填写规格配置信息！',
  ],
  [{ price: '.' }, '请输入商品价格'],
  [{ totalStocks: 0 }, '商品库存数量只能在0-1000000000之间'],
  [{ totalStocks: '999999999' }, undefined],
  [{ totalStocks: '1000000000' }, '商品库存数量只能在0-1000000000之间'],
  [{ commissionRatio: null }, '请输入分销佣金'],
])('goods with %o: %s', (values, message) => {
  expect(findError({ ...goods, ...values } as unknown as Required<SellerGoods>, mallGoodsRules)?.message).toBe(message)
})

test.each([
  ['20', 20, ''],
  ['20.5', 20, '商品分销佣金不得超过20%'],
  ['9', '10', ''],
  [100, 20, '商品分销佣金不得超过20%'],
  ['0.5', 0, '商品分销佣金不得超过0%'],
  ['99', null, ''],
])('a commission of %s with a maximum of %s gives "%s"', (ratio, highest, message) => {
  expect(findCommissionError(ratio, highest)).toBe(message)
})

test('a description keeps its pictures and videos, in their order', () => {
  const media = [
    { type: 'video', content: '/a.mp4', cover: '' },
    { type: 'image', content: `/b.png?name="it's"&lt=1&amp;x` },
    { type: 'image', content: '/c.png' },
  ] as const
  expect(readDescription(writeDescription(media))).toEqual(media)
  expect(readDescription(writePictures(media.slice(1)))).toEqual(media.slice(1))
  expect(readDescription('<p><img src="1"><img src="2"></p><p>字</p><img src="3">').map(({ content }) => content)).toEqual(['1', '2', '3'])
  expect(writeDescription(media.slice(0, 1))).toBe('<ul><li type="video"><video src="/a.mp4" poster="" controls width="100%"></li></ul>')
  expect(writePictures([{ type: 'image', content: '/c.png' }])).toBe(`<ul><li type='images'><img src='/c.png' width='100%'></li></ul>`)
})

test('the main picture of mall goods is the first one that is not a video', () => {
  const { read, write } = mediaPages.mall
  const media = readAddresses([markAsVideo('/a.mov'), '/b.mp4', '/c.png', '/d.png'].join(','))
  const { imgs, pic } = write(media)
  expect({ imgs, pic }).toEqual({ imgs: '/a.mov#.mp4,/b.mp4,/c.png,/d.png,', pic: '/c.png' })
  expect(read({ imgs })).toEqual(media)
  expect(write([])).toEqual({ imgs: '', pic: '' })
})
