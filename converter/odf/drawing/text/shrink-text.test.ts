/*
 * Checks that shrinkText makes a word smaller or leaves it alone by its typeface, in a room a
 * tenth too narrow for it.
 */
import { expect, it } from 'vitest'
import { widestWord } from '../../../measuring/lay-out-text.ts'
import { makeElement } from '../../../xml/make-element.ts'
import { shrinkText } from './shrink-text.ts'
import { readWritten } from './written-text.ts'

it.each([
  ['keeps a word whole that another font makes too wide', 'Georgia', true],
  ['breaks a word that its author saw broken', 'Times New Roman', false],
])('%s', (_, typeface, isSmaller) => {
  const run = makeElement('a:r', {}, [
    makeElement('a:rPr', { sz: 1800 }, [makeElement('a:latin', { typeface })]),
    makeElement('a:t', {}, ['Everywhere']),
  ])
  // Without insets, roomIn takes nothing off, so a line is as wide as the place.
  const room = makeElement('a:bodyPr', { lIns: 0, tIns: 0, rIns: 0, bIns: 0 })
  const body = makeElement('p:txBody', {}, [room, makeElement('a:p', {}, [run])])
  const emu = (px: number) => px * 9525
  const width = emu(0.9 * widestWord(readWritten(body)))
  const shrunk = shrinkText(body, { x: 0, y: 0, width, height: emu(200), turn: 0 })
  // Text that keeps its full size comes back as the same object, so identity tells whether it
  // shrank.
  expect(shrunk !== body).toBe(isSmaller)
})
