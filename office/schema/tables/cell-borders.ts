/*
 * Keeps the border attributes of a table cell, a width, a style and a colour for each side, and
 * reads them back as one border per side. A single list of attribute names feeds both the specs
 * and the lookup by side, so the two can't drift apart. Readers get what the cell itself says or,
 * once a scan has stored borders in its state, those instead.
 */
import { cellBorder } from '#common/text/engine-measures.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import { normalizeColor } from '#office/model/dom/color.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { type BorderSide, type CellBorder, tableCellState } from '../node-state.ts'
import { toWholePixels } from './html-lengths.ts'

export type CellBorders = Readonly<Record<BorderSide, CellBorder>>

type BorderAttr = `border${'Left' | 'Top' | 'Right' | 'Bottom'}${'Width' | 'Style' | 'Color'}`

interface SideAttrs {
  readonly side: BorderSide
  readonly width: BorderAttr
  readonly style: BorderAttr
  readonly color: BorderAttr
}

/** The names of the attributes of each side, in the order in which the sides are resolved. */
export const borderAttrNames: readonly SideAttrs[] = [
  sideAttrs('left', 'borderLeft'),
  sideAttrs('top', 'borderTop'),
  sideAttrs('right', 'borderRight'),
  sideAttrs('bottom', 'borderBottom'),
]

/**
 * Hoisted, so the list above can call it while the module loads; a const arrow function here would
 * throw. The types don't tie `side` to `prefix`: a wrong pair would compile.
 */
function sideAttrs(side: BorderSide, prefix: `border${Capitalize<BorderSide>}`): SideAttrs {
  return { side, width: `${prefix}Width`, style: `${prefix}Style`, color: `${prefix}Color` }
}

/**
 * Negative widths become 0, 0.4 becomes 1 and 2.5 becomes 3.
 */
const width = new AttrSpec({
  default: cellBorder,
  empty_value: cellBorder,
  normalizer: toWholePixels,
})
const style = new AttrSpec({
  default: 'solid',
  empty_value: 'solid',
  normalizer: value => (typeof value === 'string' && value ? value : undefined),
})
const color = new AttrSpec({
  default: '#7b8187',
  empty_value: '#7b8187',
  normalizer: normalizeColor,
})

/**
 * The cast is needed because `Object.fromEntries` forgets the key names, so the compiler won't
 * notice a missing one.
 */
export const borderAttrs = Object.fromEntries([
  ...borderAttrNames.map(names => [names.width, width]),
  ...borderAttrNames.map(names => [names.style, style]),
  ...borderAttrNames.map(names => [names.color, color]),
]) as Readonly<Record<BorderAttr, AttrSpec>>

const namesBySide = Object.fromEntries(
  borderAttrNames.map(names => [names.side, names]),
) as Readonly<Record<BorderSide, SideAttrs>>

export function ownBorderWidth(cell: Node, side: BorderSide): number {
  return cell.getAttrValue<number>(namesBySide[side].width)!
}

/** What the cell itself says, whatever its neighbours do. */
export function ownBorder(cell: Node, side: BorderSide): CellBorder {
  const names = namesBySide[side]
  return {
    width: cell.getAttrValue<number>(names.width)!,
    style: cell.getAttrValue<string>(names.style)!,
    color: cell.getAttrValue<string>(names.color)!,
  }
}

/** As the borders are drawn; before the table's first scan, the cell's own. */
export function bordersOf(cell: Node): CellBorders {
  return (
    tableCellState(cell).border ?? {
      left: ownBorder(cell, 'left'),
      top: ownBorder(cell, 'top'),
      right: ownBorder(cell, 'right'),
      bottom: ownBorder(cell, 'bottom'),
    }
  )
}

/**
 * Compares by value, as `ownBorder` makes a new object at each call. Without earlier borders the
 * answer is false, so a first result counts as a change.
 */
export function sameBorders(a: CellBorders | undefined, b: CellBorders): boolean {
  if (!a) return false
  if (a === b) return true
  return borderAttrNames.every(({ side }) => {
    const one = a[side]
    const other = b[side]
    return (
      one === other ||
      (one.width === other.width && one.style === other.style && one.color === other.color)
    )
  })
}
