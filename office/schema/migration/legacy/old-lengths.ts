import { parseCssLength } from '#common/css-units.ts'

// Old documents hold some numbers as the texts of CSS values.

/** The line height of old documents where they didn't say any */
export const formerLineHeight = 1.5

/** px, also of a number without a unit; null for what is no length */
export function normalizePixelLength(value: unknown): number | null {
  if (typeof value === 'number') return value
  const length = typeof value === 'string' ? parseCssLength(value, 'px', 1) : Number.NaN
  return Number.isFinite(length) ? length : null
}

export function normalizeLineHeight(value: unknown): number | null {
  const height = Number.parseFloat(String(value))
  return Number.isFinite(height) && height !== 0 ? height : null
}
