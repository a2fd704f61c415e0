import { own } from '#common/own.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import type { AttrNormalizer } from '#office/model/attrs/preset-normalizers.ts'

/** The attributes, with one more normaliser for the values of the named ones. */
export function addNormalizer(
  attrs: AttrMap,
  names: readonly string[],
  normalize: AttrNormalizer,
): AttrMap {
  const changes = names.map(name => {
    const before = own(attrs, name)?.normalizer
    const normalizer: AttrNormalizer = value => {
      const normalized = before ? before(value) : value
      return normalized == null ? undefined : normalize(normalized)
    }
    return [name, { normalizer }] as const
  })
  return AttrSpec.mergeTypeAttrs(attrs, Object.fromEntries(changes))
}

/** The same for the attributes in which paragraphs hold marks. */
export function addMarksNormalizer(attrs: AttrMap, normalize: AttrNormalizer): AttrMap {
  return addNormalizer(attrs, ['textMarks', 'listMarks'], normalize)
}
