/*
 * Checks that a header's obstacle drawings are handed over only while no page but the first shows
 * that header.
 */
import { expect, it } from 'vitest'
import type { NodeJson } from '../../document-json.ts'
import { takeDrawingsInText } from './drawings-in-text.ts'

it('takes the drawings of a header that only the first page shows', () => {
  const drawing: NodeJson = { type: 'shape', attrs: { config: { obstacle: {} } } }
  // The header is built anew for each call, because taking a drawing replaces the content of its
  // paragraph.
  const takenBeside = (...others: readonly string[]) => {
    const content: NodeJson[] = [{ type: 'paragraph', content: [drawing] }]
    const header: NodeJson = { type: 'header', attrs: { type: 'cover' }, content }
    const first = { block: 0, header: { cover: 'cover', normal: 'normal' }, footer: {} }
    // Each argument names the header that a later section shows.
    const later = others.map(normal => ({ block: 1, header: { normal }, footer: {} }))
    return takeDrawingsInText([header], [first, ...later])
  }
  expect(takenBeside('normal')).toEqual([drawing])
  expect(takenBeside('normal', 'cover')).toEqual([])
})
