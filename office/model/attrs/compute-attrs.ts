import { own } from '#common/own.ts'
import { changeElements } from '../values/lists.ts'
import { isRecord } from '../values/records.ts'
import type { AttrSpec } from './attr-spec.ts'
import type { AttrMap, AttrValues } from './attr-values.ts'

/** The value to store: the given one if it is acceptable, else the default. */
export function computeAttr(spec: AttrSpec, value?: unknown): unknown {
  if (value == null && spec.optional) return undefined
  if (spec.deep) return computeAttrs(spec.deep, value)
  const element = spec.array
  if (element) {
    return Array.isArray(value) ? changeElements(value, item => computeAttr(element, item)) : []
  }
  const normalized = spec.normalizeValue(value ?? spec.getValue())
  if (normalized != null) return normalized
  if (value != null) return computeAttr(spec)
  throw new Error(
    'Infinity recursion detected. The preset attribute value must always pass the normalizer.',
  )
}

/** The values to store, in the map's order and without what the map doesn't know. */
export function computeAttrs(map: AttrMap, values?: unknown): AttrValues {
  const given = isRecord(values) ? values : {}
  const computed: Record<string, unknown> = {}
  for (const { name, spec } of specList(map)) {
    // Most attributes are absent: a plain read finds that out faster than `own`.
    if (spec.optional && given[name] == null) continue
    const value = computeAttr(spec, own(given, name))
    if (value != null) computed[name] = value
  }
  return computed
}

interface NamedSpec {
  readonly name: string
  readonly spec: AttrSpec
}

const specLists = new WeakMap<AttrMap, readonly NamedSpec[]>()

/** The map as a list, made once: every node that is read walks it, twice as fast as the record. */
function specList(map: AttrMap): readonly NamedSpec[] {
  let list = specLists.get(map)
  if (!list) {
    list = Object.entries(map).map(([name, spec]) => ({ name, spec }))
    specLists.set(map, list)
  }
  return list
}
