import type { Sheet } from '../cells/sheet.ts'
import type { Axis } from '../range/coord.ts'
import { getStyleTypeSetter, nullIfEmpty, type StyleType } from './cell-style-setters.ts'
import type { LineStyleRow } from './style-setter.ts'

export type LineStyleChange = readonly [index: number, old: unknown, now: unknown]

/** Changes the styles that rows or columns have for the cells that don't exist. */
export function setDimensionStyles(
  sheet: Sheet,
  axis: Axis,
  type: StyleType,
  lines: readonly LineStyleRow[],
  replace = false,
): LineStyleChange[] {
  const setStyle = getStyleTypeSetter(type)
  const styles = sheet.getStyleManager()
  const worksheet = sheet.getDataModel()
  const changes: LineStyleChange[] = []
  for (const [index, value] of lines) {
    if (value === undefined) continue
    const info = axis === 'row' ? worksheet.getRowInfo(index) : worksheet.getColInfo(index)
    const xf = info?.s ?? worksheet.getGlobalXf()
    const wanted = type === 'Format' ? nullIfEmpty(value as string | null) : value
    const change = setStyle(styles, xf, wanted, replace)
    if (change && change[1] !== xf) sheet.setDimensionStyle(axis, index, change[1])
    changes.push(change ? [index, change[2], change[3]] : [index, null, value])
  }
  return changes
}
