import { isPaintColor } from '../paint-color.ts'

/** How the lines of a drawing are painted: SVG attributes by name. */
export interface StrokeConfig {
  readonly stroke?: string
  readonly 'stroke-opacity'?: number | string
  readonly 'stroke-width'?: number | string
  readonly 'stroke-dasharray'?: string
  /** how corners look; pointed when left out */
  readonly 'stroke-linejoin'?: 'round' | 'bevel'
  /** how ends and dashes look; cut off where the line ends when left out */
  readonly 'stroke-linecap'?: 'round' | 'square'
}

/** How the inside of a drawing is painted. */
export interface FillConfig {
  /** a colour; for a shape of a slide also the file id of a picture */
  readonly fill?: string
  readonly 'fill-opacity'?: number | string
}

export type PathConfig = StrokeConfig & FillConfig

export const strokeKeys = [
  'stroke',
  'stroke-opacity',
  'stroke-width',
  'stroke-dasharray',
  'stroke-linejoin',
  'stroke-linecap',
] as const
export const fillKeys = ['fill', 'fill-opacity'] as const

export const defaultStroke: StrokeConfig = {
  stroke: '#2e3133',
  'stroke-opacity': 1,
  'stroke-width': 1,
}

export const defaultFill: FillConfig = { fill: '#cce6ff', 'fill-opacity': 1 }

/** The file id of a picture that fills a shape. Without brackets it can't be a paint that fetches, such as `url(…)`. */
const isPictureId = (fill: unknown) => typeof fill === 'string' && /^[^()]+$/.test(fill)

/** Records come from files: a paint that could do more than colour counts as absent. */
function isUsable(key: string, value: unknown): boolean {
  if (value == null) return false
  if (key === 'stroke') return isPaintColor(value)
  return key !== 'fill' || isPaintColor(value) || isPictureId(value)
}

function extract(record: object, keys: readonly (keyof PathConfig)[]): PathConfig {
  const given = record as Readonly<Record<string, unknown>>
  const usable = keys.filter(key => isUsable(key, given[key]))
  return Object.fromEntries(usable.map(key => [key, given[key]])) as PathConfig
}

/** The stroke keys that the record carries with a value. */
export function extractStrokeConfig(record: object): StrokeConfig {
  return extract(record, strokeKeys)
}

/** The fill keys that the record carries with a value. */
export function extractFillConfig(record: object): FillConfig {
  return extract(record, fillKeys)
}
