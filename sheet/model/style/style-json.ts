import type { CellStyleJson } from './cell-style.ts'
import type {
  AlignmentValues,
  BorderValues,
  FillValues,
  FontValues,
  NumberFormatValues,
} from './part-records.ts'

/** By the table that holds them */
export interface PartValues {
  fonts: Partial<FontValues>
  fills: Partial<FillValues>
  alignments: Partial<AlignmentValues>
  borders: Partial<BorderValues>
  numberFormats: Partial<NumberFormatValues>
}

/** The styles of a workbook without the default entries: item k has index k + 1. */
export type StyleJson = { readonly styles?: readonly CellStyleJson[] } & {
  readonly [Name in keyof PartValues]?: readonly PartValues[Name][]
}
