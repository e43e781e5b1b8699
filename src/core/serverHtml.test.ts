import { expect, test, vi } from 'vitest'
import { sanitiseHtml } from './serverHtml'

// DOMPurify reads names through the `nodeName` getter of `Node`, which returns nothing in happy-dom.
vi.hoisted(() => {
  const names: Record<number, string> = { 3: '#text', 8: '#comment', 9: '#document', 11: '#document-fragment' }
  Object.defineProperty(Node.prototype, 'nodeName', {
    configurable: true,
    get(this: Node) {
      return this instanceof Element ? this.tagName : names[this.nodeType]
    },
  })
})

test.each([
  ['<p style="color: red">红<b>茶</b></p>', /<p style="color: red;?">红<b>茶<\/b><\/p>/],
  ['<img src="/a.png" onerror="alert(1)">', /^<img src="\/a.png">$/],
  ['<p>a</p><script>alert(1)</script>', /^<p>a<\/p>$/],
  ['<form action="/pay">x</form>', /^x$/],
  ['<a href="javascript:alert(1)">x</a>', /^<a>x<\/a>$/],
  ['<a href="https://a.test">x</a>', /rel="noopener noreferrer"/],
  ['<map name="m"><area href="/a"></map>', /<area .*target="_blank"/],
  ['<p class="page-layer is-top" id="app">x</p>', /^<p>x<\/p>$/],
  ['<div style="position: fixed; top: 0">x</div>', /^(?!.*position)/],
  ['<video src="/a.mp4" autoplay></video>', / controls/],
  ['<video src="/a.mp4" autoplay muted></video>', /^<video (?!.*controls)/],
  [null, /^$/],
])('sanitises %s', (html, shown) => {
  expect(sanitiseHtml(html)).toMatch(shown)
})

test('decodes escaped tags once, then sanitises them', () => {
  expect(sanitiseHtml('&lt;p&gt;1 &amp;lt; 2&lt;/p&gt;&lt;script&gt;x&lt;/script&gt;', { isEscaped: true })).toBe('<p>1 &lt; 2</p>')
  expect(sanitiseHtml('<a href="/a?b=1&copy=2">it&#39;s a&#x3D;b&nbsp;c</a>', { isEscaped: true })).toMatch(
    /href="\/a\?b=1&(amp;)?copy=2".*>it's a=b(&nbsp;|\u00a0)c</,
  )
})
