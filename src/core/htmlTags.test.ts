import { expect, test } from 'vitest'
import { HtmlTagIndex } from './htmlTags'

test.each([
  ['<p>a</p><p>b</p>', ['P:a', 'P:b']],
  ['<div><p>x</div>', ['DIV:<p>x', 'P:x']],
  ['</b><p>x', ['P:x']],
  ['<ol><li><img src=1></li><li><img src=2></li>', ['LI:<img src=1>', 'IMG:', 'LI:<img src=2>', 'IMG:', 'OL:…']],
  ['<p><img src=1><img src=2></p>', ['P:<img src=1><img src=2>', 'IMG:', 'IMG:<img src=2>']],
  [null, []],
])('finds the elements of %s', (html, elements) => {
  const found = new HtmlTagIndex(html)._elements.map(({ tagName, innerHTML }) => `${tagName}:${innerHTML}`)
  expect(found.map((text) => text.replace(/<li>.*/, '…'))).toEqual(elements)
})

test('reads attributes with double quotes, single quotes or none', () => {
  const [image] = new HtmlTagIndex(`<IMG src=a.png data-x='1 2' alt = "x &amp;\ny" title="" hidden>`)._elements
  expect(image!.attributes).toEqual({ src: 'a.png', 'data-x': '1 2', alt: 'x &\ny', title: '' })
})

test('finds elements by tag, class and id', () => {
  const index = new HtmlTagIndex('<p class="a b" id="one">1</p><i class="ab">2</i><b class="a" id="one">3</b>')
  const texts = (elements: { innerHTML: string }[]) => elements.map(({ innerHTML }) => innerHTML)
  expect(texts(index.getElementsByTagName('p'))).toEqual(['1'])
  expect(texts(index.getElementsByClassName('a'))).toEqual(['1', '3'])
  expect(texts(index.getElementsByClassName('a', 'b'))).toEqual(['3'])
  expect([...index.getElementsByClassName(''), ...index.getElementsByTagName()]).toEqual([])
  expect(index.getElementById('one')?.innerHTML).toBe('3')
})

test('decodes entities only once', () => {
  expect(HtmlTagIndex.decode('&#20013;&#25991; &#65 &amp;lt; &quot;&nbsp;&#160;&copy;')).toBe('中文 A &lt; "  &copy;')
  expect(HtmlTagIndex.decode()).toBe('')
})

test('stays fast on a text full of unfinished tags', () => {
  const start = performance.now()
  expect(new HtmlTagIndex('<a'.repeat(200_000))._elements).toEqual([])
  expect(performance.now() - start).toBeLessThan(1000)
})
