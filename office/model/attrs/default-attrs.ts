import { own } from '#common/own.ts'
import { isRecord } from '../values/records.ts'
import type { AttrSpec } from './attr-spec.ts'
import type { AttrMap, AttrValues } from './attr-values.ts'

/** The defaults of required attributes. Undefined if one has none, or makes a new one for each node. */
export function defaultAttrs(map: AttrMap): AttrValues | undefined {
  const values: Record<string, unknown> = {}
  for (const [name, spec] of Object.entries(map)) {
    if (spec.optional) continue
    const value = sharedDefault(spec)
    if (value == null) return undefined
    values[name] = value
  }
  return values
}

function sharedDefault(spec: AttrSpec): unknown {
  if (spec.deep) return defaultAttrs(spec.deep)
  if (spec.array) return []
  return typeof spec.default === 'function' ? undefined : spec.default
}

/** What readers see of a record in which nothing is set. */
export function emptyAttrs(map: AttrMap): AttrValues {
  const values: Record<string, unknown> = {}
  for (const [name, spec] of Object.entries(map)) {
    const value = spec.getEmptyValue()
    if (value != null) values[name] = value
  }
  return values
}

/** The empty value of a record: its members' empty or else default values, if there are any. */
export function computeAttrsEmptyValue(map: AttrMap): AttrValues | undefined {
  const values: Record<string, unknown> = {}
  for (const [name, spec] of Object.entries(map)) {
    const value = spec.getEmptyValue() ?? (spec.hasValue() ? spec.getValue() : undefined)
    if (value != null) values[name] = value
  }
  return Object.keys(values).length > 0 ? values : undefined
}

/** Whether the value is missing where there has to be one. A missing list is an empty one. */
export function isAttrRequired(spec: AttrSpec, value?: unknown): boolean {
  if (spec.optional || spec.array || spec.hasValue()) return false
  return spec.deep ? isAttrsRequired(spec.deep, value) : value == null
}

export function isAttrsRequired(map: AttrMap, values?: unknown): boolean {
  const given = isRecord(values) ? values : {}
  return Object.entries(map).some(([name, spec]) => isAttrRequired(spec, own(given, name)))
}
