import { deepestLineGroup } from './sheet-limits.ts'

/** What a whole row or column has. Records exist only where there is something to say. */
export interface LineAttributes {
  hidden?: boolean
  /** Style of the cells that don't exist. 0 counts too: it takes the place of the column's or the sheet's. */
  s?: number
  /** Depth of the group, from 1 to `deepestLineGroup` */
  outlineLevel?: number
  /** Whether the group that ends here is folded. */
  collapse?: boolean
}

export interface RowAttributes extends LineAttributes {
  /** px */
  h?: number
}

export interface ColAttributes extends LineAttributes {
  /** px */
  w?: number
}

/** What holds for all cells of a sheet. */
export interface SheetAttributes {
  s?: number
  /** Height of rows that have none, px */
  h?: number
  /** Width of columns that have none, px */
  w?: number
  /** Cells have no lines but their own. */
  hidesGrid?: boolean
  /** Where a text runs over its neighbours, the cells' own lines stay visible; those of the grid don't. */
  keepsLines?: boolean
}

/** Either of the two; `size` names the member that counts. */
type AnyAttributes = RowAttributes & ColAttributes

/**
 * Reads what a snapshot says of a row or column, if that is anything. `collapse` isn't taken over: hidden lines show
 * which groups are folded.
 */
export function readLineAttributes(
  json: Readonly<AnyAttributes>,
  size: 'h' | 'w',
): AnyAttributes | undefined {
  const attributes: AnyAttributes = {}
  const length = json[size]
  if (isNumber(length) && length > 0) attributes[size] = length
  if (json.hidden) attributes.hidden = true
  if (isNumber(json.s)) attributes.s = json.s
  if (isNumber(json.outlineLevel)) {
    attributes.outlineLevel = Math.min(json.outlineLevel, deepestLineGroup)
  }
  return hasAttributes(attributes) ? attributes : undefined
}

/** Leaves out what is off, 0 or missing. */
export function writeLineAttributes(
  { hidden, s, outlineLevel, collapse, ...sizes }: Readonly<AnyAttributes>,
  size: 'h' | 'w',
): AnyAttributes {
  const json: AnyAttributes = {}
  const length = sizes[size]
  if (isNumber(length) && length > 0) json[size] = length
  if (hidden) json.hidden = true
  if (isNumber(s) && s >= 0) json.s = s
  if (isNumber(outlineLevel) && outlineLevel > 0) json.outlineLevel = outlineLevel
  if (collapse) json.collapse = true
  return json
}

export function hasAttributes(record: object): boolean {
  for (const _ in record) return true
  return false
}

function isNumber(value: unknown): value is number {
  return typeof value === 'number'
}
