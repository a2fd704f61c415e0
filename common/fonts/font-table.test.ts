/*
 * Asks for the same fonts before and after rare ones are known, and expects the same figures.
 */
import { expect, it } from 'vitest'
import { addRows, findFont, useRareFonts } from './font-table.ts'
import { findRareFont } from './rare-fonts.ts'
import './script-fonts.ts'

it('knows the same of a font whatever was opened before', () => {
  const names = [
    'Gowun Batang',
    'Noto Naskh Arabic',
    'Zen Old Mincho Bold',
    'Gill Sans Ultra Bold',
    'Fira Sans Extra Condensed',
    'HY울릉도M',
  ]
  const figures = names.map(findFont)
  useRareFonts(findRareFont)
  expect(findFont('Gill Sans Nova')).toEqual(findFont('Gill Sans'))
  addRows([findRareFont('gowunbatang')!, findRareFont('notonaskharabic')!])
  expect(names.map(findFont)).toEqual(figures)
  // Lists of undefined would be equal as well, so all fonts must be found.
  expect(figures.every(Boolean)).toBe(true)
})
