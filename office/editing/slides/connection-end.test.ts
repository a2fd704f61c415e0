/*
 * Checks what the start of a line is tied to, given an image box at position 5 and the line itself
 * as the objects around it.
 */
import { expect, it } from 'vitest'
import { presentationSchema } from '#office/presentation/schema/presentation-schema.ts'
import { getLineConnectionEnd } from './connection-end.ts'

// A missing index counts as 0; a tie of the other end, the line's own id and an unknown id all
// give nothing.
it.each([
  [{ cxn_start_id: 'box' }, { cxnId: 'box', cxnIndex: 0, pos: 5 }],
  [
    { cxn_start_id: 'box', cxn_start_index: 2 },
    { cxnId: 'box', cxnIndex: 2 },
  ],
  [{ cxn_end_id: 'box' }, undefined],
  [{ cxn_start_id: 'line' }, undefined],
  [{ cxn_start_id: 'gone' }, undefined],
])('finds what the start of a line with %o is tied to', (attrs, expected) => {
  const lineBox = presentationSchema.nodeFrom(['line_box', null, null, ['line', attrs]])
  const objects = new Map([
    ['box', { node: presentationSchema.nodeFrom(['image_box', null, null, ['image']]), pos: 5 }],
    ['line', { node: lineBox, pos: 9 }],
  ])
  const end = getLineConnectionEnd(lineBox, objects, true)
  if (expected) expect(end).toMatchObject(expected)
  else expect(end).toBeUndefined()
})
