import { addresses } from '../../addresses'
import type { Platform } from '../../platform'

const page = (inviteCode: string) => `<!doctype html>
<html lang="zh-CN">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>行权配股注册</title>
<style>body { margin: 0; min-height: 100vh; display: grid; place-content: center; justify-items: center; gap: 12px; font: 16px system-ui, sans-serif }</style>
<h1>行权配股</h1>
<p>这里是合作应用的注册页面（演示）</p>
<p>邀请码：<b>${inviteCode}</b></p>
</html>
`

/** The app checks the SHA-256 of this text, which is in its settings. */
const installer = 'Orvane stand-in package: a phone would offer to install it.'

/** The partner app in which points become shares: its registration page and its Android package. */
export function servePartnerApp({ site }: Platform) {
  site.get(
    addresses.partnerApp,
    'anyone',
    ({ text }) => new Response(page(text('inviteCode').replace(/\W/g, '')), { headers: { 'Content-Type': 'text/html; charset=utf-8' } }),
  )
  site.get(
    `${addresses.partnerApp}/app.apk`,
    'anyone',
    () =>
      new Response(installer, {
        headers: { 'Content-Type': 'application/vnd.android.package-archive', 'Content-Length': String(installer.length) },
      }),
  )
}
