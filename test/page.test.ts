import { expect, test, vi } from 'vitest'
import { defineComponent, ref } from 'vue'
import { isOk, request, type ApiResponse } from '@/core/request'
import { confirmDialog, toast } from '@/kit/feedback'
import { nav } from '@/kit/nav'
import { demoUser } from '~platform/domains/people/records'
import { openPage } from './page'

/** A page with a little of everything that pages do. */
const Basket = defineComponent({
  setup() {
    const goods = ref(['苹果', '香蕉'])
    const phone = ref('')
    const user = ref('')
    const remove = async (name: string) => {
      if (await confirmDialog({ content: `删除${name}?`, confirmText: '删除' })) goods.value = goods.value.filter((other) => other !== name)
    }
    const load = () =>
      request<ApiResponse<{ nickName: string }>>({ url: '/user/getInfo' }).then(
        (reply) => isOk(reply) && (user.value = reply.data.nickName),
        () => (user.value = '加载失败'),
      )
    const save = () => request({ url: '/basket/save', method: 'POST', data: { phone: phone.value } }).then(() => toast('已保存'))
    void load()
    return { goods, phone, user, remove, save, load, open: () => nav.push('/pages/login/index', { from: '购物车 & 更多' }) }
  },
  template: `
    <h1>保存</h1>
    <p @click="load">{{ user }}</p>
    <ul><li v-for="name in goods">{{ name }}<div v-show="false">已隐藏</div><a @click="remove(name)">删除</a></li></ul>
    <div class="row"><span>手机号</span><div><input v-model="phone" /></div></div>
    <img alt="更多" @click="open" />
    <button :disabled="!phone" @click="save">保存</button>`,
})
vi.mock('@/app/pageFiles', () => ({ loadPage: async ({ path }: { path: string }) => (path === 'pages/login/index' ? Login : Basket) }))
const Login = defineComponent({ template: '<h1>登录</h1>' })

test('a test can read, tap and type like a user, and answer requests itself', async () => {
  const screen = await openPage('/pagesA/orderList/index?state=1')
  expect(screen.route()).toEqual({ path: '/pagesA/orderList/index', query: { state: '1' } })
  expect(screen.text()).toBe('保存\n陈默\n苹果删除\n香蕉删除\n手机号\n保存')

  await screen.tap('删除', { near: '香蕉' })
  await screen.see('删除香蕉?')
  await screen.tap('删除')
  await screen.gone('香蕉')
  expect(screen.text()).toContain('苹果')

  await expect(screen.tap('保存')).rejects.toThrow('disabled')
  await screen.type('手机号', '13800000002')
  screen.reply('POST /basket/*', { code: 200 }, { once: true })
  await screen.tap('保存')
  expect(screen.sent.last('/basket/save')).toMatchObject({ method: 'POST', body: { phone: '13800000002' } })
  expect(screen.toasts()).toEqual(['已保存'])

  await screen.tap('更多')
  expect(screen.route()).toEqual({ path: '/pages/login/index', query: { from: '购物车 & 更多' } })
  expect(screen.text()).toContain('登录')
  expect(screen.text()).not.toContain('苹果')
  await screen.back()
  await screen.see('苹果')
})

test('replies can be set up before the page loads, and requests can fail', async () => {
  const screen = await openPage('/pages/index/index', { before: ({ fail }) => fail('/user/getInfo') })
  await screen.see('加载失败')
  screen.reply('/user/getInfo', ({ headers }) => ({ code: 200, data: { nickName: headers.authorization ? '有令牌' : '无' } }))
  await screen.tap('加载失败')
  await screen.see('有令牌')
})

test('each account has its own device', async () => {
  const seller = await openPage('/pages/mine/index', { as: 'seller' })
  expect(seller.text()).toContain('林夏')
  expect(seller.platform.tokens.find(JSON.parse(localStorage.userToken))?.userId).toBe(demoUser.seller)

  const stranger = await openPage('/pagesA/orderList/index', { as: null })
  expect(stranger.route().path).toBe('/pages/login/index')
  expect(stranger.toasts()).toEqual(['请先登录'])
})
