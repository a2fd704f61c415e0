/*
 * Feeds small style sheets to StyleSheet and reads back what it finds for an element. The order
 * matters: rules are added first, then elements are placed from the outermost inwards, since a
 * place keeps the look it got when it was made, and declarationsOf then adds the element's own
 * style. Expected values are the declarations as readStyle leaves them: in lower case, with
 * `margin`, `padding` and `font` split into their parts.
 */
import { expect, it } from 'vitest'
import { StyleSheet } from './style-sheet.ts'

const element = (name: string, className = '') => ({ name, attributes: { class: className } })

it.each<[selector: string, holds: boolean]>([
  ['td', true],
  ['TD.Total', true],
  ['.total.sum', true],
  ['table.grid > tr td', true],
  ['table>tr > td', true],
  ['table > td', false],
  ['.grid > td, table td > td', false],
  ['*', true],
  ['th, .sum', true],
  ['td.other', false],
  ['table.plain td', false],
  ['td table', false],
  ['td:hover', false],
  ['td + .sum', false],
  ['@import url("a;b"); td', true],
])('finds the elements that "%s" means', (selector, holds) => {
  const sheet = new StyleSheet()
  sheet.add(`<!-- /* a { } */ ${selector} { color: red } -->`)
  // The row between table and cell is why "table > td" fails while "table>tr > td" holds.
  const row = sheet.placeOf(element('tr'), sheet.placeOf(element('table', 'grid')))
  const cell = sheet.placeOf(element('td', 'Total sum'), row)
  expect(sheet.declarationsOf(cell).has('color')).toBe(holds)
})

it.each<[block: string, holds: boolean]>([
  ['@media screen', true],
  ['@media print, all', true],
  ['@media (min-width: 40em) and (max-width: 2000px)', true],
  ['@supports (display: grid)', true],
  ['@media print', false],
  ['@media only screen and (max-width:600px)', false],
  ['@media (prefers-color-scheme: dark)', false],
  ['@media print { @supports (display: grid)', false],
])('takes rules in "%s" for what a usual screen shows of them', (block, holds) => {
  const sheet = new StyleSheet()
  // Splitting gives one piece more than the block has braces, and the sheet below adds one brace
  // itself, so this closes all open blocks. The rule for the width then stands outside and must
  // hold in every case.
  const ends = '}'.repeat(block.split('{').length)
  sheet.add(`${block} { th { color: red } td { color: red } ${ends} td { width: 1px }`)
  const css = sheet.declarationsOf(sheet.placeOf(element('td')))
  expect([css.has('color'), css.has('width')]).toEqual([holds, true])
})

it('joins what several rules say of the paper', () => {
  const sheet = new StyleSheet()
  sheet.add('@page { size: a4; margin: 1cm } @page { margin: 2cm !important }')
  // Both rules are kept under "", the name for all pages. The later margin replaces the earlier
  // one side by side, while the size stays.
  expect(Object.fromEntries(sheet.pages.get('')!)).toMatchObject({
    size: 'a4',
    'margin-top': '2cm',
  })
})

it('lets what is said of all sides take the place of what was said of one', () => {
  const sheet = new StyleSheet()
  sheet.add('p { margin-left: 9px; padding-top: 9px }')
  const css = sheet.declarationsOf(
    sheet.placeOf(element('p')),
    'margin: 1px 2px; padding-left: 3px',
  )
  // Of two words, the second is for right and left, so 9px gives way to 2px. The top padding
  // stays, as the element's own style names another side.
  expect(Object.fromEntries(css)).toEqual({
    'margin-top': '1px',
    'margin-right': '2px',
    'margin-bottom': '1px',
    'margin-left': '2px',
    'padding-top': '9px',
    'padding-left': '3px',
  })
})

it('lets the closer description count, and the element itself most', () => {
  const sheet = new StyleSheet()
  sheet.add('.a { color: red; width: 1px } td { color: blue; height: 2px; width: 3px }')
  const css = sheet.declarationsOf(sheet.placeOf(element('td', 'a')), 'width: 4px')
  // `.a` weighs 100 and `td` 1, so the class is applied later and wins the colour. Its width of
  // 1px then yields to the element's own 4px.
  expect(Object.fromEntries(css)).toEqual({ color: 'red', height: '2px', width: '4px' })
})

it('lets the later one of two descriptions count that are as close', () => {
  const sheet = new StyleSheet()
  sheet.add('.a { height: 1px } .b { height: 2px } table .a { width: 1px } td.b { width: 2px }')
  const cell = sheet.placeOf(element('td', 'b a'), sheet.placeOf(element('table')))
  const css = sheet.declarationsOf(cell)
  // Both pairs weigh the same, 100 each for the heights and 101 each for the widths, so the order
  // in the sheet decides, not that in the class attribute. For the width, a rule that depends on
  // the table is sorted together with one that doesn't.
  expect([css.get('height'), css.get('width')]).toEqual(['2px', '2px'])
})

it('knows the parts of a font that are said as one', () => {
  const fontOf = (font: string) => {
    const css = new StyleSheet().declarationsOf(new StyleSheet().placeOf(element('p')), font)
    return ['font-weight', 'font-size', 'line-height', 'font-family'].map(name => css.get(name))
  }
  expect(fontOf('font: 11pt Calibri')).toEqual(['normal', '11pt', 'normal', 'calibri'])
  expect(fontOf('font: italic bold .9em/1.5 "Segoe UI", Arial')).toEqual([
    'bold',
    '.9em',
    '1.5',
    '"segoe ui", arial',
  ])
  // Without a size, nothing is read from the declaration, not even the usual values for weight and
  // line height.
  expect(fontOf('font: inherit')).toEqual([undefined, undefined, undefined, undefined])
})
