import { Message } from '../../model/workbook/message.ts'
import { SheetConstants } from '../../shared/constants.ts'
import type { PivotTable } from '../table/pivot-table.ts'
import { layOutPivotTable } from './lay-out-pivot-table.ts'
import type { PivotCalculation } from './pivot-calculation.ts'

/**
 * Lays the table out, or gives the message that says which limit it exceeds. Tables that can only be shown have no
 * limits.
 */
export function layOutWithinLimits(table: PivotTable): PivotCalculation | Message {
  const { cache, incompatible } = table
  // Checked before the layout, which takes long for many fields over much data.
  if (!incompatible && table.countRowColFields() > getFieldLimit(cache.records.count)) {
    return Message.PIVOT_TABLE_TOO_MANY_FIELD
  }
  const calculation = layOutPivotTable(table)
  if (incompatible) return calculation
  const { PIVOT_TABLE_MAX_ROW_COL_ITEM_COUNT, PIVOT_TABLE_MAX_CELL_COUNT } = SheetConstants
  if (Math.max(table.rowItems.length, table.colItems.length) > PIVOT_TABLE_MAX_ROW_COL_ITEM_COUNT) {
    return Message.PIVOT_TABLE_TOO_MANY_ITEM
  }
  const [body] = table.location.range ? table.location.getPartRanges() : []
  const cellCount = body ? body.getHeight() * body.getWidth() : 0
  return cellCount > PIVOT_TABLE_MAX_CELL_COUNT ? Message.PIVOT_TABLE_TOO_MANY_CELL : calculation
}

/** Over much data, few fields can be crossed. */
export function getFieldLimit(recordCount: number): number {
  return recordCount > SheetConstants.PIVOT_TABLE_SIZE_WITH_ROW_COL_FIELD_COUNT_LIMIT
    ? SheetConstants.PIVOT_TABLE_MAX_ROW_COL_FIELD_COUNT
    : Number.POSITIVE_INFINITY
}
