/*
 * Derives the JSON types of rows and column spans from the sheet engine's snapshot type.
 */
import type { SheetSnapshot } from '#sheet/model/workbook/snapshot.ts'

type Members<List> =
  NonNullable<List> extends Readonly<Record<string, infer Member>> ? Member : never

export type RowJson = Members<SheetSnapshot['rows']>
export type ColSpanJson = NonNullable<SheetSnapshot['colSpans']>[number]
