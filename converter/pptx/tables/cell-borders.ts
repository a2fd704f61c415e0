import type { SlideAttrsJson } from '../../document-json.ts'
import type { DrawingSource } from '../../drawing/drawing-source.ts'
import type { Line, Sides } from '../../drawing/figure.ts'
import { findFill } from '../../drawing/read-fill.ts'
import { readLine } from '../../drawing/read-line.ts'
import { readFlag, readPx, readShare } from '../../drawing/read-values.ts'
import { usualLineWidth } from '../../drawing/units.ts'
import { childElement, elements, type XmlElement } from '../../xml/xml-element.ts'
import type { CellPlace, StyledCell } from './table-regions.ts'
import type { Side } from './table-styles.ts'

/** Cells that a merged one covers in a row or column, at most: hardly a table on a slide has as many. */
const mostMerged = 100

const sides: readonly Side[] = ['left', 'top', 'right', 'bottom']
const opposite: Readonly<Record<Side, Side>> = {
  left: 'right',
  right: 'left',
  top: 'bottom',
  bottom: 'top',
}
const borderNames: Readonly<Record<Side, string>> = {
  left: 'a:lnL',
  right: 'a:lnR',
  top: 'a:lnT',
  bottom: 'a:lnB',
}

/** The lines between the cells of a table, which each may have from both of its neighbours. */
export class CellBorders {
  /** by row and column, the `a:tc` of the file */
  readonly #cells: readonly (readonly XmlElement[])[]
  readonly #source: DrawingSource

  constructor(cells: readonly (readonly XmlElement[])[], source: DrawingSource) {
    this.#cells = cells
    this.#source = source
  }

  /** Where neither neighbour has a line of its own, the table's style has one. */
  attrsOf(place: CellPlace, style: StyledCell['borders']): SlideAttrsJson<'table_cell'> {
    const beside: Readonly<Record<Side, readonly [row: number, column: number]>> = {
      left: [place.top, place.left - 1],
      right: [place.top, place.right + 1],
      top: [place.top - 1, place.left],
      bottom: [place.bottom + 1, place.left],
    }
    const attrs: SlideAttrsJson<'table_cell'> = {}
    for (const side of sides) {
      const own = findBorder(this.#cells[place.top]![place.left], side)
      const other = this.#findAt(...beside[side], opposite[side])
      const isBeforeOther = side === 'right' || side === 'bottom'
      const line = isBeforeOther ? sharedBorder(own, other) : sharedBorder(other, own)
      const shown = line && isSeenLine(line) ? readLine(line, this.#source) : undefined
      Object.assign(attrs, borderAttrs(side, line ? shown : style[side]))
    }
    return attrs
  }

  /**
   * The line at a side of the cell in this place. A cell that a merged one covers (`hMerge`, `vMerge`) may still have lines
   * from before they were merged: these only count where the merged cell has none.
   */
  #findAt(row: number, column: number, side: Side, steps = mostMerged): XmlElement | undefined {
    const cell = this.#cells[row]?.[column]
    const { hMerge, vMerge } = cell?.attributes ?? {}
    const own = findBorder(cell, side)
    if (steps === 0) return own
    if (readFlag(hMerge)) return this.#findAt(row, column - 1, side, steps - 1) ?? own
    if (readFlag(vMerge)) return this.#findAt(row - 1, column, side, steps - 1) ?? own
    return own
  }
}

/** px of each border that lie in the cell: the engine takes half of its width from the cell at either side. */
export function halvesOf(borders: SlideAttrsJson<'table_cell'>): Sides {
  const half = (border: `border${Capitalize<Side>}`) => Number(borders[`${border}Width`]) / 2
  return {
    left: half('borderLeft'),
    right: half('borderRight'),
    top: half('borderTop'),
    bottom: half('borderBottom'),
  }
}

/** A cell's own line; one without any paint says nothing. */
function findBorder(cell: XmlElement | undefined, side: Side): XmlElement | undefined {
  const line = childElement(childElement(cell, 'a:tcPr'), borderNames[side])
  return findFill(line) ? line : undefined
}

/**
 * Of the lines that two neighbours have between them, the wider one is drawn; of equal ones, that of the cell to the
 * right or below. The engine chooses between them, too, but by whole pixels: so both cells are written with the same line.
 */
function sharedBorder(
  first: XmlElement | undefined,
  second: XmlElement | undefined,
): XmlElement | undefined {
  if (!first || !second) return first ?? second
  return borderWidth(first) > borderWidth(second) ? first : second
}

const borderWidth = (line: XmlElement) =>
  isSeenLine(line) ? readPx(line.attributes.w ?? usualLineWidth) : 0

/** Where there is to be no line, some programs write a fully transparent one. */
export function isSeenLine(line: XmlElement): boolean {
  if (childElement(line, 'a:noFill')) return false
  const paint = childElement(line, 'a:solidFill')
  return (
    !paint ||
    elements(paint).every(color => {
      const alpha = childElement(color, 'a:alpha')
      return !alpha || readShare(alpha.attributes.val) > 0
    })
  )
}

const capitalize = (side: Side) => (side[0]!.toUpperCase() + side.slice(1)) as Capitalize<Side>

function borderAttrs(side: Side, line: Line | undefined): SlideAttrsJson<'table_cell'> {
  const name = `border${capitalize(side)}` as const
  const attrs: SlideAttrsJson<'table_cell'> = {}
  attrs[`${name}Width`] = line ? Math.max(1, Math.round(line.width)) : 0
  if (line) attrs[`${name}Color`] = line.color
  if (line?.dashes) attrs[`${name}Style`] = 'dashed'
  return attrs
}
