import { pxFromPt } from '#common/css-units.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { wholeNumber } from '../property-values.ts'
import { thickest } from './borders.ts'

/** px that lines take one beside the other, with the gaps between them, from the outside in */
export type LinesAndGaps = readonly number[]

/** px */
const [thin, strong] = [1, 2]

/** By the gap, the px of the thin line, the gap and the thick one, of a border for which the file says so many px. */
const widths: Readonly<Record<string, (said: number) => readonly [number, number, number]>> = {
  Small: said => [thin, thin, said],
  Medium: said => [said / 2, said / 2, said],
  Large: said => [thin, said, strong],
}

/** Undefined for a border whose lines are all equally wide. */
export function readUnequalLines(parent: XmlElement, side: string): LinesAndGaps | undefined {
  const { 'w:val': kind = '', 'w:sz': size } = childElement(parent, `w:${side}`)?.attributes ?? {}
  const [, order, gap] =
    /^(thinThickThin|thinThick|thickThin)(Small|Medium|Large)Gap$/.exec(kind) ?? []
  if (!gap) return undefined
  const said = Math.min(pxFromPt((wholeNumber(size) ?? 0) / 8), thickest)
  const [fine, between, thick] = widths[gap]!(said)
  if (order === 'thinThickThin') return [fine, between, thick, between, fine]
  // The names list the lines from the bottom up, or from right to left: "thickThin" at the top has the thin one outside.
  const isThinOutside = (order === 'thickThin') === /^(?:top|left|start)$/.test(side)
  return isThinOutside ? [fine, between, thick] : [thick, between, fine]
}
