import { isPaintColor } from '../paint-color.ts'

/** How the lines of a drawing are painted: SVG attributes by name. */
export interface StrokeConfig {
  readonly stroke?: string
  readonly 'stroke-opacity'?: number | string
  readonly 'stroke-width'?: number | string
  readonly 'stroke-dasharray'?: string
}

/** How the inside of a drawing is painted. */
export interface FillConfig {
  readonly fill?: string
  readonly 'fill-opacity'?: number | string
}

export type PathConfig = StrokeConfig & FillConfig

const strokeKeys = ['stroke', 'stroke-opacity', 'stroke-width', 'stroke-dasharray'] as const
const fillKeys = ['fill', 'fill-opacity'] as const

export const defaultStroke: StrokeConfig = {
  stroke: '#2e3133',
  'stroke-opacity': 1,
  'stroke-width': 1,
}

export const defaultFill: FillConfig = { fill: '#cce6ff', 'fill-opacity': 1 }

/** Paints that aren't plain colours count as absent: records come from files. */
function extract<K extends string>(
  record: Readonly<Record<string, unknown>>,
  keys: readonly K[],
): Partial<Record<K, never>> {
  const found: Record<string, unknown> = {}
  for (const key of keys) {
    const value = record[key]
    const isPaint = key === 'stroke' || key === 'fill'
    if (value != null && (!isPaint || isPaintColor(value))) found[key] = value
  }
  return found as Partial<Record<K, never>>
}

/** The stroke keys that the record carries with a value. */
export function extractStrokeConfig(record: object): StrokeConfig {
  return extract(record as Record<string, unknown>, strokeKeys)
}

/** The fill keys that the record carries with a value. */
export function extractFillConfig(record: object): FillConfig {
  return extract(record as Record<string, unknown>, fillKeys)
}
