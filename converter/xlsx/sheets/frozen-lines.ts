import type { ColSpanJson, SheetSnapshot } from '#sheet/model/workbook/snapshot.ts'
import { childElement, descendant, type XmlElement } from '../../xml/xml-element.ts'
import { readArea } from '../area.ts'
import type { RowJson } from '../sheet-json.ts'

/** Rows or columns. People scroll by fewer before they freeze some: where a file names more, none are hidden. */
const mostAbove = 2000

/**
 * Freezes as many rows and columns as the file says. They are the first ones that its author had in view then, which may
 * have been scrolled. Nobody can scroll back to the rows above and the columns before them, so those are hidden.
 */
export function freezeLines(
  root: XmlElement,
  rows: Readonly<Record<number, RowJson>>,
  colSpans: readonly ColSpanJson[],
): Pick<SheetSnapshot, 'rows' | 'colSpans' | 'fixedRowTop' | 'fixedColumnLeft'> {
  const view = descendant(root, 's:sheetViews', 's:sheetView')
  const pane = childElement(view, 's:pane')?.attributes
  const isFrozen = pane?.state?.startsWith('frozen') ?? false
  const count = (text: string | undefined) => (isFrozen ? Math.max(0, Number(text) || 0) : 0)
  const [rowCount, columnCount] = [count(pane?.ySplit), count(pane?.xSplit)]
  const start = readArea(view?.attributes.topLeftCell)
  const linesBefore = (first = 0, frozen: number) => (frozen > 0 && first <= mostAbove ? first : 0)
  const above = linesBefore(start?.top, rowCount)
  const before = linesBefore(start?.left, columnCount)
  const hidden = Array.from({ length: above }, (_, row) => [row, { ...rows[row], hidden: true }])
  // With their own widths: a later span replaces an earlier one.
  const columnsBefore = [
    { start: 1, end: before },
    ...colSpans.filter(span => span.start <= before),
  ]
  const hiddenSpans = columnsBefore.map(span => ({
    ...span,
    end: Math.min(span.end, before),
    hidden: true,
  }))
  return {
    rows: above > 0 ? { ...rows, ...Object.fromEntries(hidden) } : rows,
    colSpans: before > 0 ? [...colSpans, ...hiddenSpans] : colSpans,
    fixedRowTop: above + rowCount,
    fixedColumnLeft: before + columnCount,
  }
}
