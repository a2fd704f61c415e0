/*
 * Checks the conversions between text, markup and element ids, with the cases where the order of
 * replacements or the parser's document matters.
 */
import { expect, it } from 'vitest'
import { domifyId, html2Text, htmlDecode, htmlEncode } from './markup.ts'

it('shows text as it stands', () => {
  expect(htmlEncode('a <b> & "c"')).toBe('a&nbsp;&lt;b&gt;&nbsp;&amp;&nbsp;&quot;c&quot;')
  // Decoding `&amp;` first would make this `&lt;` and then `<`.
  expect(htmlDecode('&amp;lt;')).toBe('&lt;')
  expect(htmlDecode('&amp;nbsp;')).toBe('&nbsp;')
  expect([htmlEncode(''), htmlEncode(null), htmlDecode(undefined)]).toEqual(['', null, undefined])
})

it('takes the text out of markup and runs nothing in it', async () => {
  const image = '<img src="data:," onerror="window.markupRan = true">'
  expect(html2Text(`<p>One &amp; <b>two</b></p>${image}`)).toBe('One & two')
  // An image fails to load only later, so its handler gets time to run before the check.
  await new Promise(resolve => setTimeout(resolve, 50))
  expect('markupRan' in window).toBe(false)
})

// The last text keeps its 1: it begins with a blank, so the digit isn't a leading one.
it.each([
  ['File Name (1).pdf', 'FileName1.pdf'],
  ['9-8_7x', 'x'],
  ['9 (é) x1', 'x1'],
  ['  1abc', '1abc'],
])('makes an element id of %o', (text, id) => {
  expect(domifyId(text)).toBe(id)
})
