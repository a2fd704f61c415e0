/*
 * Sets the pair rules for Latin text against IcuLineBreaker, and checks that isUsualLatinText
 * turns down texts with even one character outside its set.
 */
import { expect, it } from 'vitest'
import { IcuLineBreaker } from './icu-line-breaker.ts'
import { isUsualLatinText, mayBreakLatinPair } from './latin-pairs.ts'

const characters = Array.from({ length: 0x250 - 0x21 }, (_, at) => String.fromCharCode(0x21 + at))
const usual = [...characters, ...'ΈΩαςϿЀЯяёҁҊԯ–…—‘’“”©®™←↑→↓≈≠≤≥•●○◦■□▪➢✓€−'].filter(
  isUsualLatinText,
)

it('breaks usual Latin text where the algorithm for all scripts does', () => {
  const others = usual.flatMap(before => {
    // Leaves out pairs made up only of ASCII and no-break spaces.
    const units = usual.filter(unit => /[^\0-~\xa0]/.test(before + unit))
    return units.filter(unit => {
      // Position 1 lies between the two characters.
      const mayBreak = new IcuLineBreaker(before + unit).next(0)?.position === 1
      return mayBreakLatinPair(before.charCodeAt(0), unit.charCodeAt(0)) !== mayBreak
    })
  })
  expect(others).toEqual([])
})

it.each(['文字', 'שלום', 'Д\u0483', 'สวัสดี', 'a\u200bb', 'e\u0301', '\u{1f600}'])(
  'leaves %j to it',
  text => {
    expect(isUsualLatinText(text)).toBe(false)
  },
)
