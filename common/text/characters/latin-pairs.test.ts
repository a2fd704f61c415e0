/*
 * Holds the quick rules for Latin pairs against the full line breaker: where `mayBreakLatinPair`
 * gives an answer, `IcuLineBreaker` has to give the same. Texts that take Unicode's tables must be
 * turned away by `isUsualLatinText`.
 */
import { expect, it } from 'vitest'
import { IcuLineBreaker } from './icu-line-breaker.ts'
import { isUsualLatinText, mayBreakLatinPair } from './latin-pairs.ts'

const characters = Array.from({ length: 0x250 - 0x21 }, (_, at) => String.fromCharCode(0x21 + at))
const usual = [
  ...characters,
  ...'ΈΩαςϿЀЯяёҁҊԯ–…—‘’“”„‚©®™←↑→↓√≈≠≤≥•●○◦■□▪►♦☐☑☒➢✓✔€−№\u2002\u2003\u2004\u2005\u2006\u2009\u2060',
].filter(isUsualLatinText)

it('breaks usual Latin text where the algorithm for all scripts does', () => {
  const others = usual.flatMap(before => {
    const units = usual.filter(unit => /[^\0-~\xa0]/.test(before + unit))
    return units.filter(unit => {
      const mayBreak = new IcuLineBreaker(before + unit).next(0)?.position === 1
      // An undefined answer counts as a difference too, so the quick rules must decide each of
      // these pairs.
      return mayBreakLatinPair(before + unit, 1) !== mayBreak
    })
  })
  expect(others).toEqual([])
})

it('looks as far around them as it does', () => {
  // One of each kind, and two that only the algorithm for all scripts knows.
  const kinds = [...'aé1.·/()}!¿„$€-–—"\u2005\u2060\u0301ש']
  const around = [...kinds, ' ', '\u00a0']
  const pairs = kinds.flatMap(before => kinds.map(unit => before + unit))
  const words = pairs
    .filter(pair => /[^\0-~]/.test(pair))
    .flatMap(pair => around.flatMap(first => around.map(last => first + pair + last)))
  const others = words.filter(word => {
    // Offset 2 lies between the pair's two characters, as `first` takes up offset 0. Undefined is
    // allowed here, because some of these neighbours take the tables.
    const mayBreak = mayBreakLatinPair(word, 2)
    if (mayBreak === undefined) return false
    return mayBreak !== (new IcuLineBreaker(word).next(1)?.position === 2)
  })
  expect(others).toEqual([])
})

it.each(['文字', 'שלום', 'Д\u0483', 'สวัสดี', 'a\u200bb', 'e\u0301', '\u{1f600}'])(
  'leaves %j to it',
  text => {
    expect(isUsualLatinText(text)).toBe(false)
  },
)
