import { parseCssLength } from '#common/css-units.ts'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'

const defaultFamily = 'Arial'
/** pt */
const defaultSize = 11

/** One font was meant for all scripts. */
export function renewFontFamily(attrs: AttrValues): AttrValues {
  const { value, eastAsia, complexScript } = attrs
  if (value && eastAsia && complexScript) return attrs
  const family = value || defaultFamily
  return {
    ...attrs,
    value: family,
    eastAsia: eastAsia || family,
    complexScript: complexScript || family,
  }
}

/**
 * Sizes are numbers of points. Older ones may be CSS texts, such as "14px"; "120%" and "1.2" are shares of the default size.
 */
export function renewFontSize(attrs: AttrValues): AttrValues {
  const { value } = attrs
  if (typeof value === 'number') return attrs
  const size = typeof value === 'string' ? parseCssLength(value, 'pt', defaultSize) : Number.NaN
  return { ...attrs, value: Number.isFinite(size) ? size : defaultSize }
}
