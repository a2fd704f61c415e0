/*
 * Checks that a text which names a member of all objects changes alike as value and as key.
 */
import { expect, it } from 'vitest'
import { toPlainTexts } from './plain-texts.ts'

it('gives a name the same letters as a key, by which the chart library looks it up', () => {
  const pie = toPlainTexts({ data: ['constructor'], selectedMap: { constructor: true } })
  expect(Object.keys(pie.selectedMap)).toEqual(pie.data)
  expect(pie.data).not.toEqual(['constructor'])
})
