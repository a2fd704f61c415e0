/*
 * Checks that `s:start` and `s:end` in the border of a table style count as left and right.
 */
import { expect, it } from 'vitest'
import { readTheme } from '../../drawing/read-theme.ts'
import { parseXml } from '../../xml/parse-xml.ts'
import { SheetColors } from '../styles/sheet-colors.ts'
import { TableStyles } from './table-styles.ts'

it('knows the sides of a table by the direction of the text, too', () => {
  const styleSheet = parseXml(`<s:styleSheet>
    <s:dxfs><s:dxf><s:border><s:start style="thin"/><s:end style="none"/><s:top style="thin"/></s:border></s:dxf></s:dxfs>
    <s:tableStyles><s:tableStyle name="Own"><s:tableStyleElement type="wholeTable" dxfId="0"/></s:tableStyle></s:tableStyles>
  </s:styleSheet>`)
  const colors = new SheetColors(readTheme(undefined), styleSheet)
  const style = new TableStyles(styleSheet, [], colors).find('Own')
  // Lines that name no colour are black. The right side is missing because the style "none" draws
  // nothing.
  expect(style?.wholeTable?.lines).toEqual({ left: '#000000', top: '#000000' })
})
