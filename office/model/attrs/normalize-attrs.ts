import { own } from '#common/own.ts'
import { changeElements } from '../values/lists.ts'
import { isRecord } from '../values/records.ts'
import type { AttrSpec } from './attr-spec.ts'
import type { AttrMap, AttrValues } from './attr-values.ts'
import type { AttrNormalizer } from './preset-normalizers.ts'

export function normalizeAttrValue(spec: AttrSpec, value: unknown): unknown {
  if (value == null) return undefined
  if (spec.deep) return normalizeAttrValues(spec.deep, value)
  const element = spec.array
  if (!element) return spec.normalizeValue(value)
  return Array.isArray(value)
    ? changeElements(value, item => normalizeAttrValue(element, item))
    : undefined
}

/**
 * Leaves out what isn't acceptable and keeps members that the map doesn't know. What needs no change is
 * given back itself.
 */
export function normalizeAttrValues(map: AttrMap, values: unknown): AttrValues | undefined {
  if (!isRecord(values)) return undefined
  let changed = false
  const entries: [string, unknown][] = []
  for (const [name, before] of Object.entries(values)) {
    const spec = own(map, name)
    const value = spec ? normalizeAttrValue(spec, before) : before
    const isKept = !spec || value != null
    if (!isKept || value !== before) changed = true
    if (isKept) entries.push([name, value])
  }
  return changed ? Object.fromEntries(entries) : values
}

export interface ArrayNormalizerOptions {
  /** null elements stay */
  readonly allowNull?: boolean
  /** an empty list gives nothing */
  readonly pruneEmpty?: boolean
}

/**
 * Leaves bad elements out, unless `allowNull` is set. In lists by `spec.array` they always become null, so that the others
 * keep their places.
 */
export function normalizeArrayValue(
  value: unknown,
  normalize: AttrNormalizer,
  { allowNull = false, pruneEmpty = false }: ArrayNormalizerOptions = {},
): readonly unknown[] | undefined {
  if (!Array.isArray(value)) return undefined
  const results = value.map(element => normalize(element ?? null) ?? null)
  const kept = allowNull ? results : results.filter(result => result !== null)
  if (pruneEmpty && kept.length === 0) return undefined
  const same =
    kept.length === value.length && kept.every((result, i) => result === (value[i] ?? null))
  return same ? value : kept
}

/** A normaliser of lists, from the spec or the normaliser of their elements. */
export function createArrayNormalizer(
  element: AttrSpec | AttrNormalizer,
  options?: ArrayNormalizerOptions,
): AttrNormalizer {
  const normalize: AttrNormalizer =
    typeof element === 'function' ? element : value => normalizeAttrValue(element, value)
  return value => normalizeArrayValue(value, normalize, options)
}

/** JSON of a mark as attributes hold it: at least the type's name. */
export type MarkJsonRecord = { readonly _: unknown } & AttrValues

/** Keeps the mark JSON that the predicate accepts or replaces; a list left empty gives nothing. */
export function createMarksNormalizer(
  predicate: (mark: MarkJsonRecord) => unknown,
): AttrNormalizer {
  const normalizeMark: AttrNormalizer = mark => {
    if (!isMarkJson(mark)) return undefined
    const result = predicate(mark)
    return result === true ? mark : result || undefined
  }
  return createArrayNormalizer(normalizeMark, { pruneEmpty: true })
}

function isMarkJson(value: unknown): value is MarkJsonRecord {
  return isRecord(value) && Object.hasOwn(value, '_')
}
