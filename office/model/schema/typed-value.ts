import { own } from '#common/own.ts'
import type { AttrValues } from '../attrs/attr-values.ts'
import type { KindName, KindTypes, OfKind } from './kinds.ts'
import type { Schema } from './schema.ts'
import type { TypeBase } from './type-base.ts'

/** What nodes and marks share: a type and attributes, both fixed. */
export abstract class TypedValue<T extends TypeBase = TypeBase> {
  readonly type: T
  readonly attrs: AttrValues

  constructor(type: T, attrs: AttrValues) {
    this.type = type
    this.attrs = attrs
  }

  get name(): string {
    return this.type.name
  }

  get schema(): Schema {
    return this.type.schema
  }

  is<K extends keyof KindTypes>(name: K): this is OfKind<this, K>
  is(name: KindName): boolean
  is(name: KindName): boolean {
    return this.type.is(name)
  }

  /** The attribute. If it isn't set: the value that its absence stands for, or with `raw` null. */
  getAttrValue<V = unknown>(key: string, raw = false): V | null {
    const value = own(this.attrs, key) ?? (raw ? null : own(this.type.attrs, key)?.getEmptyValue())
    return (value ?? null) as V | null
  }

  hasAttrValue(key: string, raw = false): boolean {
    return this.getAttrValue(key, raw) !== null
  }
}
