import type { ParagraphProperties } from './paragraph-properties.ts'

/** px by which the markers of each level stand further in than those of the level above */
const usualIndent = 48
/** px from where a marker begins to its text */
const usualHang = 36

/** Gives a paragraph with a marker the usual indents where the file names none: else the marker would touch its words. */
export function withMarkerRoom(style: ParagraphProperties, level: number): ParagraphProperties {
  const kind = style.bullet.bullet?.kind
  if (kind !== 'sign' && kind !== 'number') return style
  if (style.left !== undefined || style.first !== undefined) return style
  return { ...style, left: usualHang + level * usualIndent, first: -usualHang }
}
