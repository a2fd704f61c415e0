import type { BorderValues, FillValues, FontValues } from '../model/style/part-records.ts'
import type { PivotValue } from '../pivot/pivot-json.ts'

export type PivotFilterButton = 'None' | 'Normal' | 'Filtered'
/** "Fold" stands on an item that is unfolded. */
export type PivotFoldButton = 'None' | 'Fold' | 'Unfold'
/** What typing into a cell renames. */
export type PivotEditKind =
  | 'ItemName'
  | 'FieldName'
  | 'DataFieldName'
  | 'FilterItem'
  | 'SubtotalCaption'
  | 'GrandTotalCaption'
  | 'ColumnHeaderCaption'
  | 'RowHeaderCaption'
  | 'ValuesCaption'

/** The look of a part of a pivot table. What is absent shows what lies below. */
export interface PivotStyle {
  readonly font?: Partial<FontValues>
  readonly fill?: Partial<FillValues>
  readonly border?: Partial<BorderValues>
}

/** What a pivot table says of one of its cells. It is never stored: the table gives it again. */
export interface PivotCellMeta {
  readonly tableId?: string
  /** level of an item's label */
  readonly indent: number
  readonly field: string | null
  readonly tooltip: string
  readonly filterBtn: PivotFilterButton
  readonly foldBtn: PivotFoldButton
  /** These two are for apps; nothing here reads them. */
  readonly rowSelect: boolean
  readonly colSelect: boolean
  readonly style?: PivotStyle
  readonly axis?: 'row' | 'col' | 'page' | 'data'
  /** null or absent where the cell can't be typed into */
  readonly edit?: PivotEditKind | null
  /** What the label shows. */
  readonly item?: PivotValue
}

export const defaultPivotCellMeta: PivotCellMeta = {
  indent: 0,
  field: null,
  tooltip: '',
  filterBtn: 'None',
  foldBtn: 'None',
  rowSelect: false,
  colSelect: false,
}
