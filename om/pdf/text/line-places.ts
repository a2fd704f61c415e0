import type { TextItem, TextMarkedContent } from 'pdfjs-dist/types/src/display/api.d.ts'

export type TextPart = TextItem | TextMarkedContent

/** page units; less is nothing but rounding */
export const least = 0.1
/** of a line's height, between two words */
export const leastGap = 0.15

/** Page units along the line, which may be turned. */
export function placeOf({ transform }: TextItem, { transform: line }: TextItem): number {
  const [a, b] = line
  return (transform[4] * a + transform[5] * b) / Math.hypot(a, b)
}

/** Page units across the line. */
export function heightOf({ transform }: TextItem, { transform: line }: TextItem): number {
  const [a, b] = line
  return (transform[5] * a - transform[4] * b) / Math.hypot(a, b)
}
