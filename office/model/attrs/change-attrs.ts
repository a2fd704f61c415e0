import { own } from '#common/own.ts'
import { trimTrailingNulls } from '../values/lists.ts'
import { isIntegerLike } from '../values/numbers.ts'
import { isRecord } from '../values/records.ts'
import type { AttrSpec } from './attr-spec.ts'
import type { AttrMap, AttrValues } from './attr-values.ts'
import { isAttrRequired } from './default-attrs.ts'

// Changes are records too: an absent member changes nothing, null removes the attribute. In loose mode a
// record may change single elements of a list, by index. For lists within records, `checkAttr` refuses that, though the
// other operations could do it.

/** Whether a step may set the attribute to this value. */
export function checkAttr(spec: AttrSpec | undefined, value: unknown, loose = false): boolean {
  if (!spec?.settable) return false
  if (value == null) return !isAttrRequired(spec, value)
  // Within records, lists only change as a whole.
  if (spec.deep) return isRecord(value) && checkAttrs(spec.deep, value)
  const element = spec.array
  if (!element) return true
  if (Array.isArray(value)) return value.every(item => checkAttr(element, item))
  return (
    loose &&
    isRecord(value) &&
    Object.entries(value).every(
      ([key, item]) => isIntegerLike(key) && checkAttr(element, item, true),
    )
  )
}

export function checkAttrs(map: AttrMap, values?: AttrValues | null, loose = false): boolean {
  return Object.entries(values ?? {}).every(([name, value]) =>
    checkAttr(own(map, name), value, loose),
  )
}

/** The value after the change. */
export function copyAttr(
  spec: AttrSpec | undefined,
  old: unknown,
  change: unknown,
  loose = false,
): unknown {
  if (!spec || change === undefined) return old ?? null
  if (change === null) return null
  if (spec.deep) return copyAttrs(spec.deep, asValues(old), asValues(change), loose)
  if (!spec.array || Array.isArray(change)) return change
  return loose && isRecord(change) ? patchList(spec.array, old, change) : (old ?? null)
}

export function copyAttrs(
  map: AttrMap,
  old?: AttrValues | null,
  changes?: AttrValues | null,
  loose = false,
): AttrValues {
  if (!old) return changes ? copyAttrs(map, {}, changes, loose) : {}
  if (!changes) return old

  const values: Record<string, unknown> = {}
  let changed = false
  for (const name of Object.keys({ ...old, ...changes })) {
    const before = own(old, name)
    const value = Object.hasOwn(changes, name)
      ? (copyAttr(own(map, name), before, changes[name], loose) ?? undefined)
      : before
    if (value !== before) changed = true
    if (value !== undefined) values[name] = value
  }
  return changed ? values : old
}

/** The change that undoes `change`. */
export function invertAttr(
  spec: AttrSpec | undefined,
  old: unknown,
  change: unknown,
  loose = false,
): unknown {
  if (!spec || change === undefined) return undefined
  if (old == null) return null
  if (change === null) return old
  if (spec.deep) return invertAttrs(spec.deep, asValues(old), asValues(change), loose)
  if (spec.array && loose && isRecord(change)) return invertPatch(spec.array, old, change)
  return old
}

export function invertAttrs(
  map: AttrMap,
  old?: AttrValues | null,
  changes?: AttrValues | null,
  loose = false,
): AttrValues | undefined {
  if (!changes) return undefined
  const inverse: Record<string, unknown> = {}
  for (const [name, change] of Object.entries(changes)) {
    const value = invertAttr(own(map, name), own(old ?? {}, name), change, loose)
    if (value !== undefined) inverse[name] = value
  }
  return inverse
}

function asValues(value: unknown): AttrValues | undefined {
  return isRecord(value) ? value : undefined
}

/** Far above any list in a document; a larger index would only ask for a list of holes. */
const maxListIndex = 0xffff

function* patchedElements(change: AttrValues): Iterable<[index: number, change: unknown]> {
  for (const [key, value] of Object.entries(change)) {
    const index = Number(key)
    if (isIntegerLike(key) && index >= 0 && index <= maxListIndex) yield [index, value]
  }
}

function patchList(element: AttrSpec, old: unknown, change: AttrValues): readonly unknown[] {
  const list: unknown[] = Array.isArray(old) ? [...old] : []
  for (const [index, value] of patchedElements(change)) {
    while (list.length < index) list.push(null)
    list[index] = copyAttr(element, list[index], value, true)
  }
  return trimTrailingNulls(list)
}

function invertPatch(element: AttrSpec, old: unknown, change: AttrValues): AttrValues {
  const list: readonly unknown[] = Array.isArray(old) ? old : []
  const inverse: Record<string, unknown> = {}
  for (const [index, value] of patchedElements(change)) {
    const undone = invertAttr(element, list[index], value, true)
    if (undone !== undefined) inverse[index] = undone
  }
  return inverse
}
