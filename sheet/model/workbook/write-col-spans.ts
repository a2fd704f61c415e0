import {
  type ColAttributes,
  hasAttributes,
  type SheetAttributes,
  writeLineAttributes,
} from '../cells/line-attributes.ts'
import { sheetLimits } from '../cells/sheet-limits.ts'
import type { ColSpanJson } from './snapshot.ts'

type Span = ColAttributes & { start: number; end: number }

/**
 * Joins neighbouring columns that are alike. The sheet's style goes into the columns that have none of their own, and
 * into all beyond the last one.
 */
export function writeColSpans(
  cols: readonly (ColAttributes | undefined)[],
  colCount: number,
  sheet: SheetAttributes,
): ColSpanJson[] {
  const sheetStyle = sheet.s || undefined
  const spans: Span[] = []
  for (let col = 0; col < colCount; col++) {
    const { s = sheetStyle, ...rest } = cols[col] ?? {}
    // Style 0 is left out: a column without one is read as having it, not that of the sheet.
    const attributes = writeLineAttributes(s ? { ...rest, s } : rest, 'w')
    const last = spans.at(-1)
    if (last && areAlike(last, attributes)) last.end = col + 1
    else spans.push({ start: col + 1, end: col + 1, ...attributes })
  }

  const last = spans.at(-1)
  const beyond: ColAttributes = sheetStyle === undefined ? {} : { s: sheetStyle }
  if (last && areAlike(last, beyond)) last.end = sheetLimits.cols
  else if (colCount < sheetLimits.cols && sheetStyle !== undefined) {
    spans.push({ start: colCount + 1, end: sheetLimits.cols, ...beyond })
  }
  return spans.filter(({ start, end, ...attributes }) => hasAttributes(attributes))
}

function areAlike(a: ColAttributes, b: ColAttributes): boolean {
  return (
    a.w === b.w &&
    a.s === b.s &&
    a.outlineLevel === b.outlineLevel &&
    Boolean(a.hidden) === Boolean(b.hidden) &&
    Boolean(a.collapse) === Boolean(b.collapse)
  )
}
