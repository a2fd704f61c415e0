import { type DataFieldJson, VALUES_FIELD_ID } from '../pivot-json.ts'
import { makeItem } from './field-items.ts'
import { PivotField } from './pivot-field.ts'

/** Stands for all data fields among the fields of an axis, where a table has two or more of them. */
export class PivotValuesField extends PivotField {
  /** where it is placed when the second data field comes */
  defaultAxis: 'row' | 'col'

  constructor(axis: 'row' | 'col' | null, name: string, defaultAxis: 'row' | 'col') {
    const axisCapacity = { page: false, row: true, col: true, data: false, off: true }
    super(VALUES_FIELD_ID, null, { axis, name, axisCapacity })
    this.defaultAxis = defaultAxis
  }

  /** An item for each data field, by its name */
  setDataFields(dataFields: readonly DataFieldJson[]): void {
    this.items = dataFields.map(({ name = '' }, place) =>
      makeItem({ type: 'string', value: name }, place),
    )
  }
}
