import type { ParagraphProperties } from '../styles/paragraph-properties.ts'

/** px; lines with less have no room for a letter */
const letterRoom = 8

/** px that indents leave to such lines in narrow places, as cells are: three digits, or a short word */
const wordRoom = 24

/** px that they leave in wider places, for nearly any word: some twelve letters of a usual text */
const readableRoom = 83

/**
 * Indents give way to text that has no room beside them: in a cell, it would stand in the next one, and on a page it
 * would run down letter by letter. `widestWord` gives its px.
 */
export function leaveRoom(
  properties: ParagraphProperties,
  width: number,
  widestWord: () => number,
): ParagraphProperties {
  const { start = 0, end = 0, firstLine = 0 } = properties
  const first = start + firstLine
  const left = width - Math.max(start, first) - end
  const isWide = width >= 2 * readableRoom
  const fits = left >= letterRoom && (!isWide || left >= readableRoom || widestWord() <= left)
  if (fits) return properties
  const given = isWide ? readableRoom : wordRoom
  const after = Math.min(end, Math.max(0, width - given))
  const most = Math.max(0, width - Math.max(0, after) - given)
  const before = Math.min(start, most)
  return { ...properties, start: before, end: after, firstLine: Math.min(first, most) - before }
}
