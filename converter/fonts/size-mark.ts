import type { MarkJson, NodeJson } from '../document-json.ts'
import { round } from '../round.ts'

type Marks = readonly MarkJson[]

/** The mark for text of so many points. Readers expect a whole `value`: `exact` has the fraction, too. */
export function sizeMark(points: number): MarkJson {
  const exact = Math.max(1, round(points))
  const value = Math.round(exact)
  return { _: 'font_size', value, ...(exact !== value && { exact }) }
}

/** pt; undefined for marks that leave the size to what is around their text */
export function markedSize(marks: Marks | undefined): number | undefined {
  const mark = marks?.find(({ _ }) => _ === 'font_size')
  const size = Number(mark?.exact ?? mark?.value)
  return size > 0 ? size : undefined
}

/** pt of the largest letters that say how large they are; 0 where none do. A damaged file may have more than a call takes. */
export const largestSize = (content: readonly NodeJson[]): number =>
  content.reduce((largest, { marks }) => Math.max(largest, markedSize(marks) ?? 0), 0)
