/*
 * Checks the ground colour read from whole style texts, where a later declaration replaces an
 * earlier one.
 */
import { expect, it } from 'vitest'
import { cssGround } from './css-ground.ts'
import { readStyle } from './page-style.ts'

it.each([
  ['yellow', 'ffff00'],
  ['#ffff00 none repeat scroll 0 0', 'ffff00'],
  ['url("a b.png") no-repeat rgb(255, 255, 0)', 'ffff00'],
  ['none', undefined],
  ['red; background-color: yellow', 'ffff00'],
  ['yellow; background: none', undefined],
])('finds the colour in %s', (background, color) => {
  // A semicolon in a row starts a second declaration.
  expect(cssGround(readStyle(`background: ${background}`))).toBe(color)
})
