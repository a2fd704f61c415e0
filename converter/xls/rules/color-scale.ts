import { escapeXml } from '#common/markup/escape-xml.ts'
import type { CellPlace } from '../../xlsx/sheet-xml.ts'
import { readExactColor } from '../exact-colors.ts'
import { writeFormula } from '../formulas/formula-text.ts'
import type { RecordReader } from '../record-reader.ts'
import type { WorkbookGlobals } from '../workbook-globals.ts'

/** The values that a scale has a colour for, by the number of their kind. Between them, colours are mixed. */
const pointTypes = [undefined, 'num', 'min', 'max', 'percent', 'percentile', undefined, 'formula']

/** `colorScale`: cells that are coloured by how high their numbers are. Formulas in it count from the cell `first`. */
export function readColorScale(
  record: RecordReader,
  first: CellPlace,
  globals: WorkbookGlobals,
): string {
  // unused
  record.skip(3)
  const pointCount = record.u8()
  const colorCount = record.u8()
  // flags
  record.skip(1)
  const points = Array.from({ length: pointCount }, () => readPoint(record, first, globals))
  const colors = Array.from({ length: colorCount }, () => readColor(record))
  return `<colorScale>${points.join('')}${colors.join('')}</colorScale>`
}

function readPoint(record: RecordReader, first: CellPlace, globals: WorkbookGlobals): string {
  const type = pointTypes[record.u8()]
  const size = record.u16()
  const hasNumber = size === 0 && type !== 'min' && type !== 'max'
  const formula = size > 0 && writeFormula({ size, record }, first, globals)
  const value = formula || (hasNumber ? String(record.f64()) : undefined)
  // its place on the scale, which follows from its index
  record.skip(8)
  if (!type) throw new Error('A point of a colour scale is of no known kind.')
  return `<cfvo type="${type}"${value === undefined ? '' : ` val="${escapeXml(value)}"`}/>`
}

function readColor(record: RecordReader): string {
  // its place on the scale
  record.skip(8)
  const kind = record.u32()
  // The tint stands behind the colour, but is needed to read it.
  const value = record.clone()
  const colorSize = 4
  record.skip(colorSize)
  const color = readExactColor(value, kind, record.f64())
  if (!color) throw new Error('A colour of a scale is of no known kind.')
  const attributes = Object.entries(color).map(([name, text]) => ` ${name}="${text}"`)
  return `<color${attributes.join('')}/>`
}
