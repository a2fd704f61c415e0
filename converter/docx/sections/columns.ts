import { sumBy } from 'es-toolkit'
import type { ColumnSectionJson } from '../../document-json.ts'
import { readFlag } from '../../drawing/read-values.ts'
import { pxFromTwips } from '../../drawing/units.ts'
import { round } from '../../round.ts'
import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import type { Frame } from '../docx-source.ts'
import { hasOn, readTwips, wholeNumber } from '../property-values.ts'
import { mostTextColumns } from '../text-limits.ts'

export type Sides = Pick<Frame, 'width' | 'margins'>
export type Columns = ColumnSectionJson['columns']

/** px: no column holds a word in less. */
const leastWidth = 20

/** Twips between two columns, where the file doesn't say it */
const usualSpace = 720

/** Where the columns of a section stand in its text of `width` px. Undefined for a single one. */
export function readColumns(section: XmlElement | undefined, width: number): Columns | undefined {
  const element = childElement(section, 'w:cols')
  const {
    'w:num': number,
    'w:space': space,
    'w:equalWidth': isEqual = '1',
  } = element?.attributes ?? {}
  const own = readFlag(isEqual) ? [] : childrenNamed(element, 'w:col')
  const count = Math.min(own.length || (wholeNumber(number) ?? 1), mostTextColumns)
  if (count < 2) return undefined
  const gap = readSpace(space, usualSpace)
  const equal = { width: (width - gap * (count - 1)) / count, gap }
  const wanted =
    own.length === 0
      ? Array.from({ length: count }, () => equal)
      : own.slice(0, count).map(({ attributes }) => ({
          width: pxFromTwips(readTwips(attributes['w:w']) ?? 0),
          gap: readSpace(attributes['w:space'], 0),
        }))
  // Columns that the file has for another width of the text keep their proportions.
  const all = sumBy(wanted, one => one.width + one.gap) - wanted.at(-1)!.gap
  const scale = width / all
  // Where no column has a width, the scale is infinite and their widths are no numbers.
  if (!(scale > 0) || !wanted.every(one => one.width * scale >= leastWidth)) return undefined
  let left = 0
  const columns = wanted.map(one => {
    const column = { left: round(left), width: round(one.width * scale) }
    left += (one.width + one.gap) * scale
    return column
  })
  if (!hasOn(section, 'w:bidi')) return columns
  return columns.map(one => ({ ...one, left: round(width - one.left - one.width) }))
}

/** The room of what stands in the column of that index. The engine moves it there. */
export function sidesInColumn(
  sides: Sides,
  columns: Columns,
  index: number,
): Pick<Frame, 'width' | 'margins' | 'aroundColumns'> {
  const { width } = columns[index % columns.length]!
  const { left = 0, top = 0, right = 0, bottom = 0 } = sides.margins ?? {}
  const margins = { left, top, right: right + sides.width - width, bottom }
  return { width, margins, aroundColumns: sides }
}

/** px between two columns, which never overlap */
const readSpace = (twips: string | undefined, usual: number): number =>
  pxFromTwips(Math.max(0, readTwips(twips) ?? usual))
