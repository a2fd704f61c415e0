/*
 * Turns a border element into line colours by position, with null for no line. Both readers give
 * undefined when no line is left.
 */
import { readFlag } from '../../drawing/read-values.ts'
import { childElement, elements, type XmlElement } from '../../xml/xml-element.ts'
import type { Borders, Diagonals } from './cell-format.ts'
import type { SheetColors } from './sheet-colors.ts'

/** The lines at the sides of a cell. */
export function readBorders(border: XmlElement, colors: SheetColors): Borders | undefined {
  // The first child with one of the names decides, so `s:end` counts only where no `s:right` comes
  // before it.
  const side = (...names: string[]): string | null =>
    colors.ofLine(elements(border).find(({ name }) => names.includes(name))) ?? null
  // The order matters: `mergeBorders` pairs a cell's sides with a table's by index.
  const sides: Borders = [
    side('s:top'),
    side('s:right', 's:end'),
    side('s:bottom'),
    side('s:left', 's:start'),
  ]
  return sides.some(color => color) ? sides : undefined
}

/** The lines from corner to corner. */
export function readDiagonals(border: XmlElement, colors: SheetColors): Diagonals | undefined {
  const { diagonalDown, diagonalUp } = border.attributes
  const color = colors.ofLine(childElement(border, 's:diagonal'))
  if (!color) return undefined
  // Both diagonals share one colour, and the flags choose between them: with `diagonalDown` alone
  // the result is [color, null].
  const [down, up] = [diagonalDown, diagonalUp].map(flag => (readFlag(flag) ? color : null))
  return down || up ? [down ?? null, up ?? null] : undefined
}
