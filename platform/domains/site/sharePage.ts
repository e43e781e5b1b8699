import { addresses } from '../../addresses'
import type { Platform } from '../../platform'

/** The page behind a share link: it hands the link's payload to the app. */
const page = `<!doctype html>
<html lang="zh-CN">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>Orvane 分享</title>
<style>
  body { margin: 0; min-height: 100vh; display: grid; place-content: center; justify-items: center; gap: 20px; font: 16px system-ui, sans-serif; color: #222; background: #f6f6f6 }
  img { width: 88px; border-radius: 20px }
  p { margin: 0 }
  a { padding: 12px 44px; border-radius: 24px; color: #fff; background: #da2a05; text-decoration: none }
</style>
<img src="/static/logo.png" alt="">
<p>好友给你分享了精彩内容</p>
<a href="/">打开Orvane查看</a>
<script>
  if (location.search) document.querySelector('a').href = '/?launch=' + encodeURIComponent(location.href)
</script>
</html>
`

export function sharePage({ site }: Platform) {
  const answer = () => new Response(page, { headers: { 'Content-Type': 'text/html; charset=utf-8' } })
  site.get(addresses.share, 'anyone', answer)
  site.get(`${addresses.share}/`, 'anyone', answer)
}
