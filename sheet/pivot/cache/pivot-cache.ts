import type { Workbook } from '../../model/workbook/workbook.ts'
import { createId } from '../../shared/create-id.ts'
import { buildDatetimeGroupItems } from '../grouping/datetime-groups.ts'
import { buildNumberGroupItems } from '../grouping/number-groups.ts'
import {
  type PivotCacheJson,
  type PivotSource,
  type PivotValue,
  pivotValueKey,
  type RangeGrouping,
} from '../pivot-json.ts'
import { readPivotSourceRecords } from '../source/read-source.ts'
import { readPivotSourceFields } from '../source/read-source-fields.ts'
import {
  type DatetimeGroupLevel,
  isDatetimeGroupLevel,
  PivotFieldType,
} from '../values/pivot-kinds.ts'
import { defaultPivotLocale, type PivotLocale } from '../values/pivot-locale.ts'
import { pivotValuesEqual } from '../values/pivot-value.ts'
import { uniqueCaseInsensitiveName } from '../values/unique-name.ts'
import {
  buildLevels,
  type DatetimeGrouping,
  datetimeFieldId,
  defaultDatetimeGrouping,
  readDatetimeGrouping,
} from './datetime-grouping.ts'
import { PivotCacheField } from './pivot-cache-field.ts'
import { type GroupValues, getManualGrouping, noGroups } from './pivot-group.ts'
import { type PivotRecords, readRecords, writeRecords } from './pivot-records.ts'

/** Some values of a column, with the group that each goes to; null takes it out of its group. */
export type ManualGroupChanges = readonly (readonly [item: PivotValue, group: PivotValue | null])[]

const defaultNumberGrouping = { autoStart: true, autoEnd: true, start: 0, end: 0, interval: 10 }

/** What each value of a column is at each level of its groups, the finest first */
export interface GroupMappings {
  readonly fields: readonly string[]
  /** In the order of the column's distinct values. */
  readonly levelMaps: readonly (readonly PivotValue[])[]
}

/**
 * The data that one pivot table summarises, as it was read last. The fields that group the values of one column
 * form a chain: the column itself, its base, comes first, and each names the next coarser one.
 */
export class PivotCache {
  readonly id: string
  source: PivotSource
  readonly locale: PivotLocale
  /** Those from the data come first, in the order of its columns. */
  fields: PivotCacheField[]
  records: PivotRecords

  constructor(json: PivotCacheJson, locale: PivotLocale = defaultPivotLocale) {
    this.locale = locale
    this.id = json.id
    this.source = hasRange(json.source) ? json.source : noSource
    this.fields = (json.fields ?? []).map(field => new PivotCacheField(field))
    const columns = this.getDataFields().map(({ sharedItems }) => sharedItems)
    this.records = readRecords(json.records ?? [], columns)
    // Records may have brought values that need their groups too.
    for (const field of this.fields) this.#completeGroup(field)
  }

  /** For changes that may be refused: the copy has its own fields and shares the data. */
  clone(): PivotCache {
    const copy = new PivotCache({ id: this.id, source: this.source }, this.locale)
    copy.fields = this.fields.map(field => field.clone())
    copy.records = this.records
    return copy
  }

  /**
   * Reads the data again. False, with all as it was, where the cells can't be summarised. Only the columns are left
   * then: who wants the fields that group them has to carry these over.
   */
  update(workbook: Workbook): boolean {
    const rows = readPivotSourceRecords(workbook, this.source.sheetId, this.source.range)
    if (!Array.isArray(rows)) return false
    const { fields, records } = readPivotSourceFields(rows, this.fields)
    this.fields = [...fields]
    this.records = records
    return true
  }

  getField(id: string | null | undefined): PivotCacheField | undefined {
    return this.fields.find(field => field.id === id)
  }

  getBaseField(id: string): PivotCacheField {
    const field = this.#demandField(id)
    const base = field.group?.base
    if (base === null || base === undefined) return field
    return this.getField(base) ?? fail('Non-exist base field')
  }

  /** The next finer field of the chain. The column itself has none. */
  getChildField(id: string): PivotCacheField | null {
    this.#demandField(id)
    return this.getChildrenFields(id).at(-1) ?? null
  }

  /** The whole chain that the field belongs to. In a damaged file it may be a circle. */
  getGroupFields(id: string): PivotCacheField[] {
    const chain = new Set<PivotCacheField>()
    let field: PivotCacheField | null | undefined = this.getBaseField(id)
    while (field && !chain.has(field)) {
      chain.add(field)
      field = this.getField(field.group?.parent)
    }
    return [...chain]
  }

  /** The finer fields of the chain, the base first */
  getChildrenFields(id: string): PivotCacheField[] {
    if (!this.getField(id)) fail('Invalid field id')
    return this.getGroupFields(id).slice(0, Math.max(0, this.getFieldGroupLevel(id)))
  }

  /** The place of the field in its chain; 0 for the column itself */
  getFieldGroupLevel(id: string): number {
    return this.getGroupFields(id).findIndex(field => field.id === id)
  }

  getGroupMappings(id: string): GroupMappings {
    if (!this.getField(id)) fail('Invalid field id')
    const chain = this.getGroupFields(id)
    const base = chain[0]!
    const fields = chain.map(field => field.id)
    if (!base.group) return { fields, levelMaps: [base.getItemsForPivotField()] }

    const values = base.sharedItems.items
    const keys = values.map(pivotValueKey)
    let level = values
    const levelMaps = chain.map(({ group }) => {
      level = level.map((value, at) => group?.map?.get(keys[at]!) ?? value)
      return level
    })
    return { fields, levelMaps }
  }

  /** The values of the column that a group holds; a value that isn't grouped stands for itself. */
  getGroupBaseItems(id: string, value: PivotValue): readonly PivotValue[] {
    const { levelMaps } = this.getGroupMappings(id)
    if (!this.getField(id)?.group) return [value]
    const groups = levelMaps[this.getFieldGroupLevel(id)]!
    return levelMaps[0]!.filter((_, at) => pivotValuesEqual(groups[at]!, value))
  }

  /** The name, with a number where another field has it. With a start number it always has one. */
  getNewFieldName(name: string, startNumber?: number): string {
    const separator = /\d$/.test(name) ? '_' : ''
    const names = this.fields.map(field => field.name)
    const free = uniqueCaseInsensitiveName(names, attempt => {
      if (attempt === 0 && startNumber === undefined) return name
      return `${name}${separator}${attempt + (startNumber ?? 0)}`
    })
    return free ?? fail('Cannot find proper field name')
  }

  /** "Group1", or the next one that the field doesn't have at any level */
  getNewGroupName(id: string): string {
    const { levelMaps } = this.getGroupMappings(id)
    const names = levelMaps.flatMap(level => level.map(({ value }) => String(value)))
    const group = this.locale.getText('default_group_name')
    const free = uniqueCaseInsensitiveName(names, attempt => {
      return `${group}${attempt + 1}`
    })
    return free ?? fail('Cannot find proper group name')
  }

  getUnnamedGroupName(): string {
    return this.locale.getText('unnamed_group_name')
  }

  getDatetimeGroupFieldSuffix(level: DatetimeGroupLevel): string {
    return ` - ${this.locale.getNameOfDatetimeGroupLevel(level)}`
  }

  #demandField(id: string): PivotCacheField {
    return this.getField(id) ?? fail('Non-exist field')
  }

  getDataFields(): PivotCacheField[] {
    return this.fields.filter(({ fromData }) => fromData)
  }

  /** The new field stands between the child and its parent. */
  insertParentGroupField(
    child: PivotCacheField,
    id: string | null,
    displayName: string | null,
  ): PivotCacheField {
    const base = this.getBaseField(child.id)
    const group = this.locale.getText('default_group_name')
    const field = new PivotCacheField({
      id: id ?? `${base.id}-group-${createId()}`,
      name: this.getNewFieldName(`${displayName || base.name} - ${group}`, 1),
      fromData: false,
    })
    const parent = child.group?.parent ?? null
    field.group = { ...noGroups, base: base.id, parent }
    this.fields.push(field)
    child.setParent(field.id)
    return field
  }

  removeGroupField(field: PivotCacheField): void {
    const child = this.getChildField(field.id)
    if (!child) throw new Error('Cannot remove base field')
    child.setParent(field.group?.parent ?? null)
    this.#removeFields([field])
  }

  /**
   * Puts values into other groups of a group field. Where there is no such field yet, it is made over the child; one
   * that groups nothing any more is removed. False where neither field is known, or the column is grouped otherwise.
   */
  setManualGroup(
    groupFieldId: string | null,
    childFieldId: string | null,
    changes: ManualGroupChanges,
    displayName: string | null,
  ): boolean {
    const existing = this.getField(groupFieldId)
    const child = existing ? this.getChildField(existing.id) : this.getField(childFieldId)
    if (!child) return false
    const base = this.getBaseField(child.id)
    if (base.group && base.group.type !== 'manual') return false
    const former = getManualGrouping(child) ?? listIdentities(base)
    const field = existing ?? this.insertParentGroupField(child, groupFieldId, displayName)

    const map = new Map(getManualGrouping(field) ?? former)
    for (const [item, group] of changes) {
      const key = pivotValueKey(item)
      if (map.has(key)) map.set(key, group ?? former.get(key) ?? item)
    }
    const changesNothing = [...map].every(([key, group]) => {
      const old = former.get(key)
      return old !== undefined && pivotValuesEqual(old, group)
    })
    if (changesNothing) {
      this.removeGroupField(field)
      if (!base.group?.parent) base.group = null
    } else {
      field.groupByHand(map)
    }
    return true
  }

  setNumberGrouping(fieldId: string, changes: RangeGrouping): boolean {
    const field = this.getField(fieldId)
    const group = field?.group
    if (!field || (group ? group.type !== 'number' : field.getType() !== PivotFieldType.number)) {
      return false
    }
    const old = group?.type === 'number' ? group.grouping : null
    const grouping = { ...defaultNumberGrouping, ...old, ...changes }
    const built = buildNumberGroupItems(field, grouping, this.locale)
    if (!built) return false
    field.group = { base: field.id, parent: null, type: 'number', grouping, ...built }
    field.suffix = ` - ${this.locale.getText('default_group_name')}`
    return true
  }

  /** Not in the cache yet, and still without groups */
  createDatetimeGroupField(
    base: PivotCacheField,
    level: DatetimeGroupLevel,
    displayName: string | null,
  ): PivotCacheField {
    return new PivotCacheField({
      id: datetimeFieldId(base.id, level),
      name: `${displayName || base.name}${this.getDatetimeGroupFieldSuffix(level)}`,
      fromData: false,
    })
  }

  /** Null for a field that isn't grouped by dates */
  getDatetimeFullGrouping(fieldId: string): DatetimeGrouping | null {
    return readDatetimeGrouping(this.getGroupFields(fieldId))
  }

  /**
   * The column carries the finest level, and a field of its own each coarser one. False, with all as it was, where no
   * such groups can be made, as without any level.
   */
  setDatetimeGrouping(
    fieldId: string,
    changes: Partial<DatetimeGrouping>,
    displayName: string | null,
  ): boolean {
    const field = this.getField(fieldId)
    if (!field) return false
    const base = this.getBaseField(fieldId)
    const isDates = base.group
      ? base.group.type === 'datetime'
      : base.getType() === PivotFieldType.datetime
    if (!isDates) return false

    const chain = this.getGroupFields(fieldId)
    const known = readDatetimeGrouping(chain) ?? defaultDatetimeGrouping
    const levels = buildLevels(base, { ...known, ...changes }, this.locale)
    if (!levels) return false

    this.#removeFields(chain.slice(1))
    const members = levels.map(({ level }, at) =>
      at === 0 ? base : this.createDatetimeGroupField(base, level, displayName),
    )
    for (const [at, { grouping, items, map }] of levels.entries()) {
      members[at]!.group = {
        base: at === 0 ? null : base.id,
        parent: members[at + 1]?.id ?? null,
        type: 'datetime',
        grouping,
        items,
        map,
      }
    }
    base.suffix = this.getDatetimeGroupFieldSuffix(levels[0]!.level)
    this.fields.push(...members.slice(1))
    return true
  }

  /** Takes all groups from the column that the field belongs to. */
  removeGrouping(fieldId: string): boolean {
    const base = this.getBaseField(fieldId)
    if (!base.fromData) return false
    this.#removeFields(this.getGroupFields(fieldId).slice(1))
    base.group = null
    base.suffix = ''
    return true
  }

  toJSON(): PivotCacheJson {
    const { id, source, fields, records } = this
    return {
      id,
      source: { ...source },
      fields: fields.map(field => field.toJSON()),
      records: writeRecords(records),
    }
  }

  #removeFields(removed: readonly PivotCacheField[]): void {
    this.fields = this.fields.filter(field => !removed.includes(field))
  }

  /** Files may say how values are grouped, and leave it to the reader which group each is in. */
  #completeGroup(field: PivotCacheField): void {
    const { group } = field
    if (!group || group.map || group.type === 'manual' || !group.grouping) return
    const { interval } = group.grouping
    if (typeof interval !== 'number' && !isDatetimeGroupLevel(interval)) return
    const base = group.base === null ? field : this.getField(group.base)
    if (!base) return
    const build = group.type === 'number' ? buildNumberGroupItems : buildDatetimeGroupItems
    const built = build(base, group.grouping, this.locale)
    if (built) field.regroup(built)
  }
}

const noSource: PivotSource = {
  sheetId: '',
  range: { from: { row: 0, col: 0 }, to: { row: 0, col: 0 } },
}

/** Files may lack it, or have half of it. */
function hasRange(source: PivotSource | undefined): source is PivotSource {
  return Boolean(source?.range?.from && source.range.to)
}

/** Each value of the column as a group of its own */
function listIdentities({ sharedItems }: PivotCacheField): GroupValues {
  return new Map(sharedItems.items.map(item => [pivotValueKey(item), item]))
}

function fail(message: string): never {
  throw new Error(message)
}
