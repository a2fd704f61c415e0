/*
 * Runs `makeLegible` on small trees and reads the inline styles left behind, where an empty string
 * means that the property was removed.
 */
import { expect, it } from 'vitest'
import { makeLegible } from './legible-text.ts'

it('leaves light letters as they are only where the copy has a ground behind them', () => {
  const copy = document.createElement('div')
  copy.innerHTML = `<p><span style="color: #fff">lost</span><span style="color: #c00">red</span></p>
    <table><tr><td style="background-color: #060"><span style="color: #fff">kept</span></td></tr></table>`
  makeLegible(copy)
  const colors = Array.from(copy.querySelectorAll('span'), ({ style }) => style.color)
  // The third span stays white because the search upwards from it meets the cell's `#060`.
  expect(colors).toEqual(['', 'rgb(204, 0, 0)', 'rgb(255, 255, 255)'])
})

it('keeps lines apart that the page squeezes', () => {
  const copy = document.createElement('div')
  copy.innerHTML = '<p style="line-height: 0.13">a</p><p style="line-height: 1.5">b</p>'
  makeLegible(copy)
  // 0.13 is below the limit of 0.9 and goes; 1.5 stays.
  expect(Array.from(copy.querySelectorAll('p'), ({ style }) => style.lineHeight)).toEqual([
    '',
    '1.5',
  ])
})
