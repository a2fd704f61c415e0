import type { Box } from './box.ts'
import type { Surroundings } from './surroundings.ts'
import type { SvgElement } from './svg-element.ts'

/** What those who count the cost of texts, paints and effects ask of whoever goes through the drawing. */
export interface Painter {
  /** Takes ms. Throws when the drawing takes too many, which ends all counting. */
  add(cost: number): void
  elementAt(address: string | undefined): SvgElement | undefined
  /** Counts the content of an element that shows nothing where it stands, and gives where that would be drawn. */
  drawStored(element: SvgElement, outer: Surroundings): Box | undefined
}

/** What `add` throws, and whoever else finds that a drawing takes too long. */
export class TooMuch extends Error {}
