/*
 * Checks how a hanging indent changes the room of a first line, with and without a marker.
 */
import { expect, it } from 'vitest'
import { makeElement } from '../../../xml/make-element.ts'
import { readWritten, setWritten } from './written-text.ts'

it.each([
  ['begins a text behind its marker', 'a:buChar', 2],
  ['lets the first line of a text without one hang', 'a:buNone', 1],
])('%s', (_, marker, lineCount) => {
  // 914400 EMU are 96 px: behind a marker 104 of the 200 px are left, without one all 200.
  const look = makeElement('a:pPr', { marL: 914_400, indent: -914_400 }, [makeElement(marker)])
  const run = makeElement('a:r', {}, [
    makeElement('a:rPr', { sz: 1800 }),
    makeElement('a:t', {}, ['mmmm mmmm']),
  ])
  const body = makeElement('p:txBody', {}, [makeElement('a:p', {}, [look, run])])
  expect(setWritten(readWritten(body), 200).lines).toHaveLength(lineCount)
})
