/*
 * Gathers the lines that a borders element states into a record by side. A side without a readable
 * border stays absent, and a missing element gives an empty record.
 */
import type { XmlElement } from '../../xml/xml-element.ts'
import { type Border, readBorder } from '../styles/borders.ts'
import type { Palette } from '../styles/palette.ts'

/** The lines at the sides of a table or cell, and those between cells */
export interface Borders {
  readonly top?: Border
  readonly bottom?: Border
  readonly left?: Border
  readonly right?: Border
  readonly insideH?: Border
  readonly insideV?: Border
}

export function readBorders(element: XmlElement | undefined, palette: Palette): Borders {
  const borders: Record<string, Border> = {}
  if (!element) return borders
  const add = (side: keyof Borders, ...names: string[]) => {
    for (const name of names) {
      const border = readBorder(element, name, palette)
      if (border) borders[side] = border
    }
  }
  add('top', 'w:top')
  add('bottom', 'w:bottom')
  // Both names fill the same side. The later one wins where both are there, and one without a
  // border leaves the earlier result.
  add('left', 'w:left', 'w:start')
  add('right', 'w:right', 'w:end')
  add('insideH', 'w:insideH')
  add('insideV', 'w:insideV')
  return borders
}
