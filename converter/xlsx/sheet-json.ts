import type { SheetSnapshot } from '#sheet/model/workbook/snapshot.ts'

type Members<List> =
  NonNullable<List> extends Readonly<Record<string, infer Member>> ? Member : never

export type RowJson = Members<SheetSnapshot['rows']>
export type ColSpanJson = NonNullable<SheetSnapshot['colSpans']>[number]
/** A filter, a rule, a drawing or the like: the engine's part for it knows its fields. */
export type FeatureJson = Readonly<Record<string, unknown>>
