import { toast } from '@/kit/feedback'
import { nav, type NavigationGuard } from '@/kit/nav'
import { storage } from '@/kit/storage'
import { LOGIN_PAGE } from '@/core/request'
import { getToken } from '@/core/tokens'

/** The pages that open without a login. */
const loginWhitelist: readonly string[] = [
  '/',
  '/pages/index/index',
  LOGIN_PAGE,
  '/pages/login/fillCode',
  '/pages/login/forgot',
  '/pages/login/register',
  '/pages/login/forgotCheckPhoneNumber',
  '/pages/login/forgotSetNewPassword',
  '/pages/login/chooseAreaCode',
  '/pages/commodity/index',
  '/pages/choiceness/index',
  '/pages/mine/index',
  '/pages/productList/index',
  '/pages/agreement/index',
  '/pages/searchPage/index',
]

export const loginGuard: NavigationGuard = ({ path }) => {
  if (path !== LOGIN_PAGE) storage.set('toRouter', path)
  if (loginWhitelist.includes(path) || getToken()) return true
  toast('请先登录')
  return LOGIN_PAGE
}

export const installLoginGuard = () => nav.guard(loginGuard)
