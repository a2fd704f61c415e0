/*
 * Checks that `FewFonts` returns fonts untouched up to its limit and folds later ones into a few
 * unnamed sizes, without losing the signs of a symbol font.
 */
import { expect, it } from 'vitest'
import { readTheme } from '../../drawing/read-theme.ts'
import { parseXml } from '../../xml/parse-xml.ts'
import { readText } from '../cells/rich-text.ts'
import { FewFonts } from './few-fonts.ts'
import { SheetColors } from './sheet-colors.ts'

it('leaves the fonts of usual workbooks alone, and has those of hostile ones look alike', () => {
  const fonts = new FewFonts()
  const ofOthers = Array.from({ length: 5000 }, (_, at) => ({ n: `Font ${at}`, sz: 8 + at / 100 }))
  const taken = ofOthers.map(font => fonts.take(font))
  expect(taken.slice(0, 100)).toEqual(ofOthers.slice(0, 100))
  // The first 200 stay as they are. The others, of sizes 10 to 57.99, land on the powers 6 to 10
  // of 1.5, which makes 205 looks.
  expect(new Set(taken.map(({ n, sz }) => `${n} ${sz}`)).size).toBeLessThan(250)
  // Rounding to a power of 1.5 changes a size at most by its square root, about 1.22.
  expect(taken.every(({ sz }, at) => Math.abs(sz! / ofOthers[at]!.sz - 1) < 0.25)).toBe(true)
  // Colour isn't part of the key, so this font still counts as known.
  expect(fonts.take({ n: 'Font 7', sz: 8.07, c: 'ff0000' }).n).toBe('Font 7')
})

it('keeps signs that a font draws in the places of letters, also of a font too many', () => {
  const fonts = new FewFonts()
  // Uses up all 200 places, so that Symbol comes too late.
  for (let size = 1; size <= 999; size++) fonts.take({ n: 'Arial', sz: size })
  const text = parseXml(
    '<si xmlns="http://schemas.openxmlformats.org/spreadsheetml/2006/main"><r><rPr><rFont val="Symbol"/><sz val="7"/></rPr><t>a</t></r></si>',
  )
  const look = { colors: new SheetColors(readTheme(undefined), undefined), fonts }
  expect(readText(text, look)).toMatchObject({ v: [{ tx: 'α' }] })
})
