/*
 * Puts the plain markup into a real page, so both its characters and its laid-out height can be
 * checked.
 */
import { expect, it } from 'vitest'
import { plainMarkup } from './plain-markup.ts'

it('shows every character of a text, and as many lines', () => {
  const text = `${'<b>a</b> &amp; *c*\n\n'.repeat(150)}end`
  const place = document.createElement('div')
  place.innerHTML = plainMarkup(text)
  document.body.append(place)
  expect(place.textContent).toBe(text)
  // 150 repeats with two line breaks each, and `end`, make 301 lines.
  const lineHeight = place.offsetHeight / 301
  place.innerHTML = '<div>a</div>'
  expect(lineHeight).toBeCloseTo(place.offsetHeight, 0)
  place.remove()
})
