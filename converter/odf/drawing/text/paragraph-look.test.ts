/*
 * Checks how list indents and tab stops end up in `a:pPr`, with list styles parsed from XML and
 * read by `readListLevel` where a case needs one.
 */
import { expect, it } from 'vitest'
import { parseXml } from '../../../xml/parse-xml.ts'
import { OdfStyles } from '../../odf-styles.ts'
import { readListLevel } from './list-level.ts'
import { makeParagraphLook } from './paragraph-look.ts'

it.each([
  ['hangs out for a number', '1', -360_000],
  ['stays above the others where a list has no number', '', 0],
])('has a first line that %s', (_, format, indent) => {
  const element = parseXml(
    `<text:list-style><text:list-level-style-number text:level="1" style:num-format="${format}"><style:list-level-properties text:min-label-width="1cm"/></text:list-level-style-number></text:list-style>`,
  )
  // Level 0 here is `text:level="1"` in the file.
  const list = readListLevel(element, 0, new OdfStyles([]))
  const place = { level: 0, list, hasSign: true, hasTabs: false }
  const { attributes } = makeParagraphLook(new Map(), place, undefined, undefined)
  // The label's 1 cm moves the text in both cases; an empty format gives `a:buNone`, which drops
  // the hanging indent.
  expect(attributes).toMatchObject({ marL: '360000', indent: String(indent) })
})

it('has no tab end where its text begins', () => {
  const tabs = parseXml(
    '<style:tab-stops><style:tab-stop style:position="0cm"/><style:tab-stop style:position="1cm"/></style:tab-stops>',
  )
  const place = { level: 0, list: undefined, hasSign: false, hasTabs: true }
  const { children } = makeParagraphLook(new Map(), place, tabs, undefined)
  const stops = JSON.stringify(children).match(/(?<="pos":")\d+/g)
  // 1 cm is 360000, plus 25400 of slack; a stop at 0 gets none.
  expect(stops).toEqual(['0', '385400'])
})
