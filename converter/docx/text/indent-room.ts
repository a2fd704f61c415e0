import type { ParagraphProperties } from '../styles/paragraph-properties.ts'

/** px; no letter has less */
const leastRoom = 8

/** px that lines get where they would have none: three digits, or a short word */
const room = 24

/** Indents that are wider than their cell give way to the text, which would stand in the next cell. */
export function leaveRoom(properties: ParagraphProperties, width: number): ParagraphProperties {
  const { start = 0, end = 0, firstLine = 0 } = properties
  const first = start + firstLine
  if (width - Math.max(start, first) - end >= leastRoom) return properties
  const after = Math.min(end, Math.max(0, width - room))
  const most = Math.max(0, width - Math.max(0, after) - room)
  const before = Math.min(start, most)
  return { ...properties, start: before, end: after, firstLine: Math.min(first, most) - before }
}
