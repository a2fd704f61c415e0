/*
 * Works out what a copy of attributes carries, following the specs down through nested records and
 * lists. One pair of functions answers from the specs alone, the other goes through actual values.
 * Given records are never written to: the first difference makes a shallow copy, and without one
 * the same object comes back.
 */
import { own } from '#common/own.ts'
import { changeElements } from '../values/lists.ts'
import { isRecord } from '../values/records.ts'
import type { AttrSpec } from './attr-spec.ts'
import type { AttrMap, AttrValues } from './attr-values.ts'

/** Whether copies carry all that the attribute holds, as it is. */
export function isAttrCopyable(spec: AttrSpec): boolean {
  if (spec.copyable !== 1) return false
  if (spec.deep) return isAttrsCopyable(spec.deep)
  return !spec.array || isAttrCopyable(spec.array)
}

export function isAttrsCopyable(map: AttrMap): boolean {
  return Object.values(map).every(isAttrCopyable)
}

/** What a copy of the value carries. */
export function copyableAttr(spec: AttrSpec, value: unknown): unknown {
  if (value == null) return undefined
  // Without a transformer this gives null, which makes `copyableAttrs` drop the name.
  if (spec.copyable === 0) return spec.copyTransformer?.(value) ?? null
  if (spec.deep) return isRecord(value) ? copyableAttrs(spec.deep, value) : value
  const element = spec.array
  if (!element || !Array.isArray(value)) return value
  return changeElements(value, item => copyableAttr(element, item))
}

/** What copies carry. A value with `copyable` −1 moves aside, under "__" before its name. */
export function copyableAttrs(map: AttrMap, values: AttrValues): AttrValues {
  let copy: Record<string, unknown> | undefined
  for (const [name, spec] of Object.entries(map)) {
    const value = own(values, name)
    if (value == null) continue
    const copied = copyableAttr(spec, value)
    // With −1 even an unchanged value goes on, since its name must change: { a: 5 } becomes { __a:
    // 5 }.
    if (copied === value && spec.copyable !== -1) continue

    // Starting from all the values keeps members that the map doesn't know.
    copy ??= { ...values }
    if (spec.copyable === -1 || copied == null) delete copy[name]
    else copy[name] = copied
    if (spec.copyable === -1) copy[`__${name}`] = copied
  }
  return copy ?? values
}
