import { expect, it } from 'vitest'
import { FewFonts } from './few-fonts.ts'

it('leaves the fonts of usual workbooks alone, and has those of hostile ones look alike', () => {
  const fonts = new FewFonts()
  const ofOthers = Array.from({ length: 5000 }, (_, at) => ({ n: `Font ${at}`, sz: 8 + at / 100 }))
  const taken = ofOthers.map(font => fonts.take(font))
  expect(taken.slice(0, 100)).toEqual(ofOthers.slice(0, 100))
  expect(new Set(taken.map(({ n, sz }) => `${n} ${sz}`)).size).toBeLessThan(200)
  expect(taken.every(({ sz }, at) => Math.abs(sz! / ofOthers[at]!.sz - 1) < 0.25)).toBe(true)
  expect(fonts.take({ n: 'Font 7', sz: 8.07, c: 'ff0000' }).n).toBe('Font 7')
})
