/*
 * Checks the two steps from a host's highlight to the elements that cover it. The first part has
 * the mapper alone turn offsets into ranges of the text; the second renders a text and looks up
 * such a range among the segments that the renderer returns, so it fails with either of them.
 */
import { describe, expect, it } from 'vitest'
import { renderMarkdownWithOffsets } from '../rendering/render-with-offsets.ts'
import { locateHighlights } from './locate-highlights.ts'
import type { MarkdownHighlight } from './markdown-highlight.ts'
import { HighlightOffsetMapper } from './offset-mapper.ts'

describe('offsets of a host', () => {
  // The characters of `añ😀b` take 1, 2, 4 and 1 bytes, but 1, 1, 2 and 1 code units: byte 7 is
  // unit 4. Byte 5 cuts the emoji, which starts at unit 2, and becomes 3.
  it.each<[string, string, MarkdownHighlight, [number, number]]>([
    ['code units stay', 'añ😀b', { start: 2, end: 5 }, [2, 5]],
    ['bytes become code units', 'añ😀b', { start_byte_offset: 1, end_byte_offset: 7 }, [1, 4]],
    ['text bytes do too', 'añ😀b', { start: 3, end: 8, offsetType: 'utf8_byte' }, [2, 5]],
    ['a cut character counts one', 'añ😀b', { start_byte_offset: 2, end_byte_offset: 5 }, [2, 3]],
    ['a line break counts one', 'a\r\nb\r\nc', { start: 3, end: 6 }, [2, 4]],
  ])('%s', (_case, text, highlight, [start, end]) => {
    expect(new HighlightOffsetMapper(text).mapHighlightOffset([highlight])).toEqual([
      { start, end },
    ])
  })
})

describe('a highlight', () => {
  const locate = (text: string, start: number, end: number) =>
    locateHighlights(text, renderMarkdownWithOffsets(text).offsetSegments, [{ start, end }])

  // Both numbers of an expected value are inside the element: the ten characters of `Plain text`
  // are `0-9`.
  it.each([
    ['the paragraph around plain text', 'Plain text', [3, 5], ['0-9', '0-9']],
    ['the innermost elements', 'x *y* and **z**', [3, 12], ['2-4', '10-14']],
    ['the paragraph of plain words before an emphasised one', 'some *y* z', [0, 5], ['0-9', '0-9']],
    ['the paragraph of plain words between two', '*x* and **z**', [4, 7], ['0-12', '0-12']],
    ['the next element from a gap on', 'One\n\n\n\nTwo', [4, 8], ['7-9', '7-9']],
  ] as const)('covers %s', (_case, text, [start, end], [first, last]) => {
    expect(locate(text, start, end)).toEqual([{ start: first, end: last }])
  })

  it('is left out where nothing follows', () => {
    expect(locate('One\n\n', 4, 5)).toEqual([])
  })
})
