/** What a whole row or column has. Records exist only where there is something to say. */
export interface LineAttributes {
  hidden?: boolean
  /** Style of the cells that don't exist. 0 counts too: it hides the one of the column or the sheet. */
  s?: number
  /** Depth of the group, from 1 */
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
}

/** Reads what a snapshot says of a row or column, if that is anything. */
export function readLineAttributes<Size extends 'h' | 'w'>(
  json: Readonly<LineAttributes & { [Name in Size]?: number }>,
  size: Size,
): (LineAttributes & { [Name in Size]?: number }) | undefined {
  const attributes: LineAttributes & { h?: number; w?: number } = {}
  const length = json[size]
  if (isNumber(length) && length !== 0) attributes[size] = length
  if (json.hidden) attributes.hidden = true
  if (isNumber(json.s)) attributes.s = json.s
  if (isNumber(json.outlineLevel)) attributes.outlineLevel = json.outlineLevel
  return hasAttributes(attributes) ? (attributes as LineAttributes & { [Name in Size]?: number }) : undefined
}

/** Leaves out what says nothing. */
export function writeLineAttributes<Size extends 'h' | 'w'>(
  attributes: Readonly<LineAttributes & { [Name in Size]?: number }>,
  size: Size,
): LineAttributes & { [Name in Size]?: number } {
  const json: LineAttributes & { h?: number; w?: number } = {}
  const length = attributes[size]
  if (isNumber(length) && length > 0) json[size] = length
  if (attributes.hidden === true) json.hidden = true
  if (isNumber(attributes.s) && attributes.s >= 0) json.s = attributes.s
  const { outlineLevel } = attributes
  if (isNumber(outlineLevel) && outlineLevel > 0) json.outlineLevel = outlineLevel
  if (attributes.collapse === true) json.collapse = true
  return json as LineAttributes & { [Name in Size]?: number }
}

export function hasAttributes(record: object): boolean {
  for (const _ in record) return true
  return false
}

function isNumber(value: unknown): value is number {
  return typeof value === 'number'
}
