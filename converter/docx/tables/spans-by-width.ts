import { sum } from 'es-toolkit'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { readTwips } from '../property-values.ts'

/** Parts of a table's width between edges that were meant to be the same */
const tolerance = 0.005

export interface SpansByWidth {
  /** how many columns each cell reaches over */
  readonly spans: ReadonlyMap<XmlElement, number>
  /** of the columns, as parts of the table's width */
  readonly shares: readonly number[]
}

/**
 * Scripts give a title a cell as wide as all those below it, and don't say that it reaches over their columns.
 * Undefined where all rows have as many cells, any of them names columns, or the rows end at different places.
 */
export function findSpansByWidth(
  rows: readonly (readonly XmlElement[])[],
): SpansByWidth | undefined {
  const cells = rows.flat()
  if (rows.every(row => row.length === rows[0]?.length) || cells.some(namesColumns))
    return undefined
  if (new Set(cells.map(isShare)).size > 1) return undefined
  const widths = rows.map(row => row.map(widthOf))
  const totals = widths.filter(row => row.length > 0).map(sum)
  const widest = totals.reduce((one, other) => Math.max(one, other), 0)
  // Also false where a width is missing.
  if (!totals.every(total => total > widest * (1 - tolerance))) return undefined
  const ends = widths.map(row => {
    let end = 0
    return row.map(width => {
      end += width / widest
      return end
    })
  })
  const edges = [0]
  /** by the end of a cell, how many columns there are before it */
  const columnsTo = new Map<number, number>()
  for (const end of ends.flat().sort((one, other) => one - other)) {
    if (end > edges.at(-1)! + tolerance) edges.push(end)
    columnsTo.set(end, edges.length - 1)
  }
  const spans = new Map<XmlElement, number>()
  for (const [row, cells] of rows.entries()) {
    let from = 0
    for (const [at, cell] of cells.entries()) {
      const to = columnsTo.get(ends[row]![at]!)!
      spans.set(cell, to - from)
      from = to
    }
  }
  if ([...spans.values()].includes(0)) return undefined
  return { spans, shares: edges.slice(1).map((edge, column) => edge - edges[column]!) }
}

const namesColumns = (cell: XmlElement): boolean => {
  const properties = childElement(cell, 'w:tcPr')
  return ['w:gridSpan', 'w:hMerge'].some(name => childElement(properties, name))
}

const statedWidth = (cell: XmlElement) =>
  childElement(childElement(cell, 'w:tcPr'), 'w:tcW')?.attributes

function isShare(cell: XmlElement): boolean {
  const { 'w:type': type, 'w:w': text = '' } = statedWidth(cell) ?? {}
  return type === 'pct' || text.endsWith('%')
}

/** In the unit of the file; NaN where it says none. */
function widthOf(cell: XmlElement): number {
  const { 'w:type': type, 'w:w': text = '' } = statedWidth(cell) ?? {}
  const width = isShare(cell) ? Number.parseFloat(text) : readTwips(text)
  return type === 'auto' || type === 'nil' || !width || width < 0 ? Number.NaN : width
}
