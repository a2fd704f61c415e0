import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import type { AttrNormalizer } from '#office/model/attrs/preset-normalizers.ts'
import { emptyArray, emptyObject } from '#office/model/values/empty.ts'
import { isRecord } from '#office/model/values/records.ts'
import { type ListLevelJson, listConfigAttrs } from './level-attrs.ts'
import { listMaxLevel } from './list-max-level.ts'

/** One list of a container, as it is stored. */
export interface ListInfo {
  /** which default levels the list inherits from */
  readonly type?: 'ol' | 'ul'
  /** px that the whole list is moved to the right */
  readonly indent?: number
  /** by level; null inherits all */
  readonly configs?: readonly (ListLevelJson | null | undefined)[]
}

/** The lists of a container by their ids; null is a bullet list without anything of its own. */
export type ListMap = Readonly<Record<string, ListInfo | null>>

/** `marksNormalizer` takes the place of the usual one for the marks of levels. */
export function createListConfigsNormalizer(marksNormalizer?: AttrNormalizer): AttrNormalizer {
  const levelAttrs = marksNormalizer
    ? AttrSpec.mergeTypeAttrs(listConfigAttrs, { marks: { normalizer: marksNormalizer } })
    : listConfigAttrs

  return value => {
    if (!Array.isArray(value) || value.length === 0) return undefined
    let changed = value.length !== listMaxLevel
    const levels = Array.from({ length: listMaxLevel }, (_, level) => {
      const config: unknown = value[level]
      const normalized = AttrSpec.normalizeAttrValues(levelAttrs, config) ?? null
      if (normalized !== (config ?? null)) changed = true
      return normalized
    })
    return changed ? levels : value
  }
}

function createListInfoAttrs(marksNormalizer?: AttrNormalizer): AttrMap {
  return {
    type: AttrSpec.createOptional({ empty_value: 'ul', normalizer: ['ul', 'ol'] }),
    indent: AttrSpec.createOptional({ empty_value: 0, normalizer: 'number' }),
    configs: AttrSpec.createOptional({
      empty_value: emptyArray,
      normalizer: createListConfigsNormalizer(marksNormalizer),
    }),
  }
}

export const listInfoAttrs: AttrMap = createListInfoAttrs()

export function createListMapNormalizer(marksNormalizer?: AttrNormalizer): AttrNormalizer {
  const infoAttrs = marksNormalizer ? createListInfoAttrs(marksNormalizer) : listInfoAttrs

  return value => {
    if (!isRecord(value)) return undefined
    let changed = false
    const entries: [string, unknown][] = []
    for (const [id, info] of Object.entries(value)) {
      const normalized = info === null ? null : AttrSpec.normalizeAttrValues(infoAttrs, info)
      if (normalized !== info) changed = true
      if (normalized !== undefined) entries.push([id, normalized])
    }
    return changed ? Object.fromEntries(entries) : value
  }
}

export const listContainerAttrs = {
  listMap: AttrSpec.createOptional({
    empty_value: emptyObject,
    hidden: true,
    normalizer: createListMapNormalizer(),
  }),
} satisfies AttrMap
