import { own } from '#common/own.ts'
import { mixinGetterValue } from '../mixins/mixin.ts'
import type { AnyClass } from '../mixins/self-property-name.ts'
import { type AttrMapChanges, AttrSpec, type AttrSpecOptions } from './attr-spec.ts'
import type { AttrMap } from './attr-values.ts'

/** A node or mark type class. */
type TypeClass = AnyClass<{ readonly attrs: AttrMap }>

/** Changes what a class, and those derived from it, tell of their attributes. */
export function mixinTypeAttrs(type: TypeClass, changes: AttrMapChanges): void {
  mixinGetterValue(type, 'attrs', AttrSpec.mergeTypeAttrs(type.prototype.attrs, changes))
}

/** Adds or replaces one attribute, or, without a spec, removes it. */
export function mixinTypeAttr(type: TypeClass, name: string, spec?: AttrSpec | null): void {
  mixinTypeAttrs(type, { [name]: spec })
}

/** Changes one option of an attribute's spec, such as its default. */
export function mixinTypeAttrValue(
  type: TypeClass,
  name: string,
  option: keyof AttrSpecOptions,
  value: unknown,
): void {
  const attrs: AttrMap = type.prototype.attrs
  const spec = own(attrs, name)
  if (!spec) throw new Error('Given attr name is invalid.')
  mixinTypeAttr(type, name, spec.copy({ [option]: value }))
}
