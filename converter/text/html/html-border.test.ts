/*
 * Checks which line a side gets once shorthands are split and later declarations have replaced
 * earlier ones.
 */
import { expect, it } from 'vitest'
import { readStyle } from '../page-style.ts'
import { readHtmlBorder } from './html-border.ts'

// Undefined means that no style was named, "nil" that one was but nothing is drawn. Of three words
// the last is the bottom's: "0 0 1px" leaves the top no width.
it.each<[style: string, top: string | undefined, bottom: string | undefined]>([
  ['border: 1px solid red', 'single', 'single'],
  ['border-style: none none dashed; border-width: 0 0 1px', 'nil', 'dashed'],
  ['border-style: solid; border-width: 1px 0 0', 'single', 'nil'],
  ['border: 1px solid transparent; border-bottom-color: red', 'nil', 'single'],
  ['border-top: 1px solid; border: none; border-bottom: 2px dotted', 'nil', 'dotted'],
  ['border-width: 1px', undefined, undefined],
])('draws the lines of "%s" at their sides', (style, top, bottom) => {
  const kindAt = (side: 'top' | 'bottom') =>
    readHtmlBorder(readStyle(style), side)?.attributes['w:val']
  expect([kindAt('top'), kindAt('bottom')]).toEqual([top, bottom])
})
