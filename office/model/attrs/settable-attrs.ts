import { own } from '#common/own.ts'
import { isRecord } from '../values/records.ts'
import type { AttrSpec } from './attr-spec.ts'
import type { AttrMap, AttrValues } from './attr-values.ts'

/** Whether steps may set the attribute and all that it holds. */
export function isSettableAttr(spec: AttrSpec): boolean {
  if (!spec.settable) return false
  if (spec.deep) return isSettableAttrs(spec.deep)
  return !spec.array || isSettableAttr(spec.array)
}

export function isSettableAttrs(map: AttrMap): boolean {
  return Object.values(map).every(isSettableAttr)
}

export function settableAttrValue(spec: AttrSpec, value: unknown): unknown {
  if (!spec.deep || value == null) return value ?? null
  return settableAttrValues(spec.deep, value) ?? null
}

/** The settable attributes among the values; a null there clears the attribute. Lists are only taken whole. */
export function settableAttrValues(map: AttrMap, values: unknown): AttrValues | undefined {
  if (!isRecord(values)) return undefined
  const settable: Record<string, unknown> = {}
  for (const [name, value] of Object.entries(values)) {
    const spec = own(map, name)
    if (spec?.settable) settable[name] = settableAttrValue(spec, value)
  }
  return settable
}

export function completeAttrValue(spec: AttrSpec, value: unknown): unknown {
  return spec.deep && isRecord(value) ? completeAttrValues(spec.deep, value) : (value ?? null)
}

/** Every attribute of the map, null where none is given. */
export function completeAttrValues(map: AttrMap, values?: AttrValues | null): AttrValues {
  const complete: Record<string, unknown> = {}
  for (const [name, spec] of Object.entries(map)) {
    complete[name] = completeAttrValue(spec, own(values ?? {}, name))
  }
  return complete
}

/** The values for the part before a split point, on which `backward` attributes are unset. */
export function clearBackwardAttrValues(map: AttrMap, values?: AttrValues): AttrValues | undefined {
  let cleared: Record<string, unknown> | undefined
  for (const [name, spec] of Object.entries(map)) {
    if (!spec.backward) continue
    cleared ??= { ...values }
    cleared[name] = null
  }
  return cleared ?? values
}
