import { scenario } from './scenario'

scenario(
  'a seller reloads the goods editor and reorders pictures',
  async (phone) => {
    const { page } = phone
    const top = page.locator('.page-layer.is-top')
    await phone.open('/pagesA/myStore/editProd?prodId=16')
    await phone.tap('商家承诺服务')
    await phone.see('破损包赔')
    await page.reload()
    await phone.tap('破损包赔')
    await phone.tap('保存')
    await phone.see('七天无理由退货、正品保证、破损包赔')

    await phone.tap('商品主图')
    const pictures = () => top.locator('li .tile img').evaluateAll((found) => found.map((picture) => picture.getAttribute('src')))
    await phone.see('长按拖动可调整顺序')
    await phone.waitUntilIdle()
    const [first, second] = await pictures()
    const places = await top.locator('li').evaluateAll((tiles) =>
      tiles.map((tile) => {
        const { left, top, width, height } = tile.getBoundingClientRect()
        return { x: left + width / 2, y: top + height / 2 }
      }),
    )
    const finger = await page.context().newCDPSession(page)
    const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', at?: (typeof places)[number]) =>
      finger.send('Input.dispatchTouchEvent', { type, touchPoints: at ? [at] : [] })
    await touch('touchStart', places[0])
    await top.locator('li.dragged').waitFor()
    await touch('touchMove', places[1])
    await page.waitForFunction((moved) => document.querySelector('.is-top li .tile img')?.getAttribute('src') === moved, second)
    await touch('touchEnd')
    await top.locator('li.dragged').waitFor({ state: 'detached' })
    if ((await pictures())[1] !== first) throw new Error('The pictures have not been reordered')
    await phone.tap('确定')
    await phone.see('保存成功')
  },
  { as: 'seller' },
)
