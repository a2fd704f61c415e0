import type { AxisFieldJson, DataFieldJson, PageFieldJson, PivotAxisName } from '../pivot-json.ts'

/** A column summarised in one way */
export interface DataField extends DataFieldJson {
  readonly name: string
  readonly aggregation: string
  readonly displayType: string
}

/** The fields on each axis of a table. The lists never change; they are replaced. */
export interface FieldAxes {
  row: readonly AxisFieldJson[]
  col: readonly AxisFieldJson[]
  page: readonly PageFieldJson[]
  data: readonly DataField[]
}

/** The axes on which a field stands, rather than being summarised */
export type PlaceAxis = Exclude<PivotAxisName, 'data'>
export const placeAxes: readonly PlaceAxis[] = ['row', 'col', 'page']

export interface FieldPlace {
  readonly axis: PlaceAxis | null
  /** −1 for a field that stands nowhere */
  readonly position: number
}

export function completeDataField(json: DataFieldJson): DataField {
  const { name = '', aggregation = 'sum', displayType = 'normal' } = json
  return { ...json, name, aggregation, displayType }
}
