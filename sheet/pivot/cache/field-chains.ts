import { type PivotValue, pivotValueKey } from '../pivot-json.ts'
import type { DatetimeGroupLevel } from '../values/pivot-kinds.ts'
import type { PivotLocale } from '../values/pivot-locale.ts'
import { uniqueCaseInsensitiveName } from '../values/unique-name.ts'
import type { PivotCacheField } from './pivot-cache-field.ts'

/** What each value of a column is at each level of its groups, the finest first */
export interface GroupMappings {
  readonly fields: readonly string[]
  /** In the order of the column's distinct values. */
  readonly levelMaps: readonly (readonly PivotValue[])[]
}

/**
 * The fields of a cache. Those that group the values of one column form a chain: the column itself, its
 * base, comes first, and each names the next coarser one.
 */
export class FieldChains {
  readonly locale: PivotLocale
  /** Those from the data come first, in the order of its columns. */
  fields: PivotCacheField[] = []

  constructor(locale: PivotLocale) {
    this.locale = locale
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

  getChildField(id: string): PivotCacheField | null {
    this.#demandField(id)
    return this.getChildrenFields(id).at(-1) ?? null
  }

  /** The whole chain that the field belongs to. Files may have chains that bite their own tail. */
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
    const chain = this.getGroupFields(id)
    const level = chain.findIndex(field => field.id === id)
    return chain.slice(0, Math.max(0, level))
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

  /** The name itself or, with a start number, the name and a number. */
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
}

function fail(message: string): never {
  throw new Error(message)
}
