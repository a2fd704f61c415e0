/*
 * Checks that the shared depth of open boxes falls back to 0 when the reader of a box's text
 * throws, as later boxes are read only below a limit of that depth.
 */
import { expect, it } from 'vitest'
import { makeElement } from '../../xml/make-element.ts'
import type { DocxSource, Story } from '../docx-source.ts'
import { surroundingsIn } from './drawing-surroundings.ts'

it('counts no text box as open whose text is broken', () => {
  const boxes = { depth: 0, count: 0, lists: new Map() }
  const source = { boxes } as unknown as DocxSource
  const frame = { width: 100, depth: 0, isBody: true }
  const { readTextBox } = surroundingsIn(frame, source, {} as Story, () => {
    throw new Error('broken')
  })
  expect(() => readTextBox(makeElement('w:txbxContent'), 100, {})).toThrow('broken')
  expect(boxes.depth).toBe(0)
})
