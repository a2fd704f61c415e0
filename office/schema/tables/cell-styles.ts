import { clamp } from 'es-toolkit'
import { own } from '#common/own.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { tableCellState } from '../node-state.ts'
import { borderAttrNames, bordersOf, type CellBorders } from './cell-borders.ts'
import { innerLinesStyle } from './inner-lines.ts'

/** What a cell looks like, in CSS. */
export function cellStyles(cell: Node, isCopied: boolean): Readonly<Record<string, unknown>> {
  const borders = bordersOf(cell)
  return {
    'vertical-align': cell.getAttrValue('verticalAlign'),
    'background-color': groundOf(cell),
    ...(!isCopied && seamStyle(cell)),
    ...diagonalStyle(cell),
    ...innerLinesStyle(cell, borders),
    ...borderStyles(borders),
  }
}

function groundOf(cell: Node): unknown {
  const color = cell.getAttrValue('backgroundColor')
  const opacity = own(cell.attrs, 'backgroundOpacity') as number | undefined
  if (opacity == null || typeof color !== 'string' || !color.startsWith('#')) return color
  const digits = Math.round(255 * clamp(opacity, 0, 1)).toString(16)
  return color + digits.padStart(2, '0')
}

/**
 * Covers the seam to neighbours without a border by a shadow of half a px: browsers smooth the edges of cells when the
 * page is zoomed, and what is behind the table would shine through.
 */
function seamStyle(cell: Node): Readonly<Record<string, string>> {
  // The shadow has the full colour, and would be a dark line beside a translucent cell.
  if (own(cell.attrs, 'backgroundOpacity') != null) return {}
  const color = own(cell.attrs, 'backgroundColor')
  const { row_index = 0, col_index = 0 } = tableCellState(cell)
  const { left, top } = bordersOf(cell)
  const seams = [
    ...(col_index > 0 && left.width === 0 ? [`-0.5px 0 ${color}`] : []),
    ...(row_index > 0 && top.width === 0 ? [`0 -0.5px ${color}`] : []),
  ]
  return color && seams.length > 0 ? { 'box-shadow': seams.join(', ') } : {}
}

/** The middle of a gradient towards a corner is a line through the two corners beside it. */
const lineThrough = (corner: string) =>
  `linear-gradient(to ${corner}, transparent calc(50% - 0.5px), #000 calc(50% - 0.5px), #000 calc(50% + 0.5px), transparent calc(50% + 0.5px))`
const diagonals: ReadonlyMap<unknown, string> = new Map([
  ['down', lineThrough('top right')],
  ['up', lineThrough('top left')],
  ['both', `${lineThrough('top right')}, ${lineThrough('top left')}`],
])

function diagonalStyle(cell: Node): Readonly<Record<string, string>> {
  const image = diagonals.get(own(cell.attrs, 'diagonals'))
  return image ? { 'background-image': image } : {}
}

const borderStyleNames = borderAttrNames.map(({ side }) => ({
  side,
  width: `border-${side}-width`,
  style: `border-${side}-style`,
  color: `border-${side}-color`,
}))

function borderStyles(borders: CellBorders): Readonly<Record<string, string>> {
  const styles: Record<string, string> = {}
  for (const names of borderStyleNames) {
    const { width, style, color } = borders[names.side]
    styles[names.width] = `${width}px`
    styles[names.style] = style
    styles[names.color] = color
  }
  return styles
}
