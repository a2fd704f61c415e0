import type { Axis } from '../../range/coord.ts'
import type { Sheet } from '../cells/sheet.ts'
import { getStyleTypeSetter, type StyleType, toStoredValue } from './cell-style-setters.ts'
import type { LineStyleChange, LineStyleRow } from './style-changes.ts'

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
    const xf = worksheet.getLineInfo(axis, index)?.s ?? worksheet.getGlobalXf()
    const wanted = toStoredValue(type, value)
    const change = setStyle(styles, xf, wanted, replace)
    if (change && change.newXf !== xf) sheet.setDimensionStyle(axis, index, change.newXf)
    // Nothing to change means that the line looked so already.
    changes.push(change ? [index, change.old, change.now] : [index, wanted, value])
  }
  return changes
}
