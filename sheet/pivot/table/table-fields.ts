import { createId } from '../../shared/create-id.ts'
import type { PivotCache } from '../cache/pivot-cache.ts'
import {
  type AxisFieldJson,
  type DataFieldJson,
  type PivotAxesJson,
  type PivotAxisName,
  type PivotTableJson,
  VALUES_FIELD_ID,
} from '../pivot-json.ts'
import { PivotFieldType } from '../values/pivot-kinds.ts'
import type { PivotLocale } from '../values/pivot-locale.ts'
import { uniqueCaseInsensitiveName } from '../values/unique-name.ts'
import { buildPivotFieldsFromCache } from './build-pivot-fields.ts'
import {
  completeDataField,
  type DataField,
  type FieldAxes,
  type FieldPlace,
  type PlaceAxis,
  placeAxes,
} from './field-layout.ts'
import { type Change, PivotField } from './pivot-field.ts'
import { PivotValuesField } from './pivot-values-field.ts'

/**
 * The fields of a pivot table, and the axes on which they stand. While there are two data fields or more, the values field
 * stands on an axis, as its last field.
 */
export class TableFields {
  readonly cache: PivotCache
  readonly locale: PivotLocale
  /** One for each field of the cache, in its order. */
  pivotFields: readonly PivotField[]
  readonly valuesField: PivotValuesField
  readonly #axes: FieldAxes

  constructor(cache: PivotCache, json: PivotTableJson, locale: PivotLocale) {
    const { pivotFields = [], fields = {}, captions = {}, styles = {} } = json
    this.cache = cache
    this.locale = locale
    const { row = [], col = [], page = [], data = [] } = fields
    this.#axes = { row, col, page, data: data.map(completeDataField) }
    this.pivotFields = cache.fields.map((field, at) => {
      return new PivotField(field.id, field, pivotFields[at])
    })
    const axis = (['row', 'col'] as const).find(name =>
      this.#axes[name].some(({ fieldId }) => fieldId === VALUES_FIELD_ID),
    )
    const valuesName = captions.values ?? locale.getText('default_values_field_caption')
    const valuesAxis = styles.valuesAxis === 'row' ? 'row' : 'col'
    this.valuesField = new PivotValuesField(axis ?? null, valuesName, valuesAxis)
    this.valuesField.setDataFields(this.#axes.data)
  }

  listAxes(): Readonly<FieldAxes> {
    return { ...this.#axes }
  }

  get dataFields(): readonly DataField[] {
    return this.#axes.data
  }

  getAxisFields<Name extends PivotAxisName>(axis: Name): FieldAxes[Name] {
    return this.#axes[axis]
  }

  hasAxisFields(): boolean {
    return Object.values(this.#axes).some(({ length }) => length > 0)
  }

  getPivotFieldById(id: string): PivotField | undefined {
    if (id === VALUES_FIELD_ID) return this.valuesField
    return this.pivotFields.find(field => field.id === id)
  }

  getAxisPivotFields(axis: PivotAxisName, withValues = false): PivotField[] {
    const fields = this.#axes[axis].map(({ fieldId }) => {
      const field = this.getPivotFieldById(fieldId)
      if (!field) throw new Error(`Invalid fields in axis '${axis}'`)
      return field
    })
    return withValues ? fields : fields.filter(field => field !== this.valuesField)
  }

  getFieldAxisInfo(id: string): FieldPlace {
    for (const axis of placeAxes) {
      const position = this.#axes[axis].findIndex(({ fieldId }) => fieldId === id)
      if (position >= 0) return { axis, position }
    }
    return { axis: null, position: -1 }
  }

  getDataField(id: string): DataField | undefined {
    return this.#axes.data.find(field => field.id === id)
  }

  getDataFieldIndex(id: string): number {
    return this.#axes.data.findIndex(field => field.id === id)
  }

  getAllFieldNames(): string[] {
    const names = this.pivotFields.map(field => field.getName())
    return [...names, ...this.#axes.data.map(({ name }) => name)]
  }

  /** How many fields count for the limits of tables over much data: the values field doesn't. */
  countRowColFields(): number {
    const { row, col, data } = this.#axes
    return row.length + col.length - (data.length > 1 ? 1 : 0)
  }

  /**
   * Moves the field to exactly this position, or to the end where none is given. `placeField` also keeps the values field
   * last.
   */
  addAxisField(axis: PlaceAxis, fieldId: string, position?: number): void {
    const field = this.getPivotFieldById(fieldId)
    if (!field) throw new Error('Invalid pivot field id')
    if (!field.axisCapacity[axis]) {
      throw new Error(`This field cannot be placed in the axis '${axis}'`)
    }
    const old = this.getFieldAxisInfo(fieldId)
    const oldPage = this.#axes.page.find(entry => entry.fieldId === fieldId)
    if (old.axis) this.removeAxisField(old.axis, fieldId)

    const at = position ?? this.#axes[axis].length
    if (axis === 'page') {
      const { selected = null, allowMultiple = true } = oldPage ?? {}
      this.#axes.page = this.#axes.page.toSpliced(at, 0, { fieldId, selected, allowMultiple })
      // A page field lets through the items that are chosen in it, and has no condition.
      field.filter = null
    } else {
      this.#axes[axis] = this.#axes[axis].toSpliced(at, 0, { fieldId })
      if (field === this.valuesField) this.valuesField.defaultAxis = axis
    }
    field.axis = axis
  }

  removeAxisField(axis: PlaceAxis, fieldId: string): void {
    const rest = this.#axes[axis].filter(entry => entry.fieldId !== fieldId)
    const field = this.getPivotFieldById(fieldId)
    if (!field || rest.length === this.#axes[axis].length) return
    if (!field.axisCapacity.off) throw new Error('This field cannot be removed')
    this.#axes[axis] = rest
    field.axis = field.dataField ? 'data' : null
  }

  /** False when the field is there already. A position below 0 is the end; none is after the values. */
  placeField(fieldId: string, axis: PlaceAxis | null, position: number): boolean {
    if (!this.getPivotFieldById(fieldId) || (axis && !placeAxes.includes(axis))) return false
    const isValues = fieldId === VALUES_FIELD_ID
    const old = this.getFieldAxisInfo(fieldId)
    if (isValues && (!axis || axis === 'page' || axis === old.axis || this.#axes.data.length < 2)) {
      return false
    }
    if (!axis) {
      if (old.axis) this.removeAxisField(old.axis, fieldId)
      return old.axis !== null
    }
    // Positions count without the field itself, as it goes first.
    const others = this.#axes[axis].filter(entry => entry.fieldId !== fieldId)
    let at = position < 0 || isValues ? others.length : Math.min(position, others.length)
    if (others[at - 1]?.fieldId === VALUES_FIELD_ID) at--
    if (axis === old.axis && at === old.position) return false
    this.addAxisField(axis, fieldId, at)
    return true
  }

  /** Null when the field can't be summarised, or a data field has the id already. */
  addDataField(
    fieldId: string,
    position?: number | null,
    record: Partial<DataFieldJson> = {},
  ): DataField | null {
    const field = this.getPivotFieldById(fieldId)
    if (!field?.axisCapacity.data || (record.id && this.getDataField(record.id))) return null
    const isNumber = field.getType() === PivotFieldType.number
    const aggregation = record.aggregation ?? (isNumber ? 'sum' : 'countA')
    const added: DataField = {
      id: record.id ?? this.generateDataFieldId(),
      name: record.name ?? this.generateDataFieldName(field, aggregation),
      fieldId,
      numFmt: record.numFmt ?? field.getNumFmt(),
      aggregation,
      displayType: record.displayType ?? 'normal',
      baseField: record.baseField ?? null,
      baseItem: record.baseItem ?? null,
      ...(record.autoName !== undefined && { autoName: record.autoName }),
    }
    this.#axes.data = this.#axes.data.toSpliced(position ?? this.#axes.data.length, 0, added)
    field.dataField = true
    field.axis ??= 'data'
    this.#updateValuesField()
    return added
  }

  removeDataField(id: string): boolean {
    const removed = this.getDataField(id)
    if (!removed) return false
    this.#axes.data = this.#axes.data.filter(field => field !== removed)
    const field = this.getPivotFieldById(removed.fieldId)
    if (field) {
      field.dataField = this.#axes.data.some(({ fieldId }) => fieldId === removed.fieldId)
      if (!field.dataField && field.axis === 'data') field.axis = null
    }
    this.#updateValuesField()
    return true
  }

  moveDataField(id: string, position: number): boolean {
    const moved = this.getDataField(id)
    if (!moved) return false
    const others = this.#axes.data.filter(field => field !== moved)
    this.#axes.data = others.toSpliced(position, 0, moved)
    this.valuesField.setDataFields(this.#axes.data)
    return true
  }

  /** Takes all fields off the table. */
  resetAllAxis(): void {
    for (const { id } of this.#axes.data) this.removeDataField(id)
    for (const axis of placeAxes) {
      for (const { fieldId } of this.#axes[axis]) this.removeAxisField(axis, fieldId)
    }
  }

  /** Places the fields as listed. Others that stand on an axis come after those. */
  applyAllAxis({ row = [], col = [], page = [], data = [] }: PivotAxesJson): void {
    for (const [at, field] of data.entries()) {
      if (!this.moveDataField(field.id, at)) this.addDataField(field.fieldId, at, field)
    }
    const isPlaceable = ({ fieldId }: AxisFieldJson) =>
      fieldId !== VALUES_FIELD_ID || this.#axes.data.length > 1
    const axes = { row, col, page }
    for (const axis of placeAxes) {
      for (const [at, { fieldId }] of axes[axis].filter(isPlaceable).entries()) {
        this.addAxisField(axis, fieldId, at)
      }
    }
  }

  generateDataFieldId(): string {
    return `data-${createId()}`
  }

  generateDataFieldName(field: PivotField, aggregation: string): string {
    const { locale } = this
    const summary = locale.getNameOfAggregationFunction(aggregation)
    const name = locale.getText('default_data_field_name_template', field.getName(), summary)
    const makeName = (attempt: number) => (attempt === 0 ? name : `${name}${attempt + 1}`)
    return uniqueCaseInsensitiveName(this.getAllFieldNames(), makeName) ?? name
  }

  /** Replaces what stands on the axes named; the fields know their new places. */
  setAxes(axes: Partial<Pick<FieldAxes, PlaceAxis>>): void {
    for (const field of [...this.pivotFields, this.valuesField]) {
      const { axis } = this.getFieldAxisInfo(field.id)
      if (axis && axes[axis]) field.axis = field.dataField ? 'data' : null
    }
    Object.assign(this.#axes, axes)
    for (const axis of placeAxes) {
      for (const field of this.getAxisPivotFields(axis, true)) field.axis = axis
    }
    this.#updateValuesField()
  }

  /** It comes with the second data field, and goes with it. */
  #updateValuesField(): void {
    this.valuesField.setDataFields(this.#axes.data)
    this.enableValuesField(this.#axes.data.length > 1)
  }

  /** Places the values field where it stood last, or takes it off. */
  enableValuesField(isOn: boolean): void {
    const { axis } = this.getFieldAxisInfo(VALUES_FIELD_ID)
    if (isOn && !axis) this.addAxisField(this.valuesField.defaultAxis, VALUES_FIELD_ID)
    if (!isOn && axis) this.removeAxisField(axis, VALUES_FIELD_ID)
  }

  /** Gives what was set, with the values from before. A name that follows the aggregation isn't among it. */
  setDataFieldAttr(id: string, changes: readonly (readonly [unknown, unknown])[]): Change[] {
    return changes.flatMap(([key, now]) => {
      const data = this.getDataField(id)
      if (!data) return []
      switch (key) {
        case 'aggregation': {
          this.#changeDataField(id, { aggregation: String(now) })
          const field = this.getPivotFieldById(data.fieldId)
          if (field && data.autoName !== false) {
            // The name that it gives up doesn't count as taken.
            this.#changeDataField(id, { name: '' })
            this.#changeDataField(id, { name: this.generateDataFieldName(field, String(now)) })
          }
          break
        }
        case 'autoName':
          this.#changeDataField(id, { autoName: now !== false })
          break
        case 'displayType':
        case 'name':
          this.#changeDataField(id, { [key]: String(now) })
          break
        default:
          return []
      }
      return [[key, data[key], now] as const]
    })
  }

  #changeDataField(id: string, changes: Partial<DataField>): void {
    this.#axes.data = this.#axes.data.map(field =>
      field.id === id ? { ...field, ...changes } : field,
    )
    this.valuesField.setDataFields(this.#axes.data)
  }

  /** After the cache has got other fields, groups or values. Forgets the looks of the items of `resetIds`. */
  updatePivotFieldsByCache(resetIds?: ReadonlySet<string>): void {
    const { cache } = this
    const { from } = cache.source.range
    const content = buildPivotFieldsFromCache(cache.fields, from, this, resetIds)
    this.pivotFields = cache.fields.map((field, at) => {
      return new PivotField(field.id, field, content.pivotFields[at])
    })
    const { row, col, page, data } = content.fields
    this.#axes.data = this.#axes.data.filter(({ id }) => data.some(field => field.id === id))
    this.valuesField.setDataFields(this.#axes.data)
    this.setAxes({ row, col, page })
  }
}
