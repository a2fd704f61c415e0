import type { PathConfig } from './path-config.ts'
import type { ShapeGeometry } from './shape-geometry.ts'
import type { GeometryDefinition } from './stored-outline.ts'

/** Parts of a picture cut away at each side, in 1/100000 of its width or height. */
export interface ImageCrop {
  readonly l: number
  readonly t: number
  readonly r: number
  readonly b: number
}

/** px of the area that text keeps clear of, also beside it. Drawings that float on their page have a `Blocker` instead. */
export interface Obstacle {
  readonly left: number
  readonly top: number
  readonly right: number
  readonly bottom: number
}

/**
 * What a document stores of a drawing. It comes from a file: read numbers with `readNumber`. Keys that
 * aren't listed stay in it untouched.
 */
export interface DrawingConfig extends PathConfig {
  /** "shape", "connector" or "picture": the name of the drawing's node type, never stored */
  readonly schema?: string
  /** the shape type */
  readonly type?: string
  /** the preset that the shape type stands for */
  readonly prst?: string
  readonly custGeomDefinition?: GeometryDefinition
  /** the box's place in the parent's coordinates */
  readonly left?: number
  readonly top?: number
  readonly width?: number
  readonly height?: number
  readonly flip_h?: boolean
  readonly flip_v?: boolean
  /** clockwise, about the box's centre */
  readonly deg?: number
  readonly paddingLeft?: number
  readonly paddingTop?: number
  readonly paddingRight?: number
  readonly paddingBottom?: number
  /** the adjust values */
  readonly customized_points?: Readonly<Record<string, number>>
  /**
   * "break": the drawing floats on its page. "over": it takes no room and stands `left` and `top` from the
   * corner of its paragraph's first line; "over-page": likewise, with `top` from the page's edge. Else it
   * stands in the line.
   */
  readonly alignment?: string
  /** Where text keeps clear of a drawing over it, from the same corner as `left` and `top`. */
  readonly obstacle?: Obstacle
  /** For drawings over the text: `left` counts from the start of the first column, whichever column the paragraph is in. */
  readonly staysBesideColumns?: boolean
  /** It can't stand in the margin below the text. */
  readonly staysInText?: boolean
  /** It stays at its place, whatever else is there. Others make room for each other. */
  readonly mayOverlap?: boolean
  /** the place of a floating drawing among the others, back to front */
  readonly order?: number
  /** "arrow": a line has an arrow head there */
  readonly start_marker?: string
  readonly end_marker?: string
  readonly file_id?: string
  /** "binary": a small sign for a file that isn't a picture */
  readonly file_type?: string
  readonly crop?: ImageCrop
  /** What a picture covers is only made darker, as by a marker pen. */
  readonly darkens?: boolean
  readonly [key: string]: unknown
}

/** Whether a drawing in the text takes no room there. */
export function liesOverText({ alignment }: DrawingConfig): boolean {
  return alignment === 'over' || alignment === 'over-page'
}

export const noCrop: ImageCrop = { l: 0, t: 0, r: 0, b: 0 }

export const pictureStrokeAndFill: PathConfig = {
  'stroke-width': 0,
  fill: 'none',
  'fill-opacity': 1,
}

/** 0 for what isn't a finite number. */
export function readNumber(value: unknown): number {
  const number = Number(value)
  return Number.isFinite(number) ? number : 0
}

/**
 * What a shape or connector has where its config says nothing. Stored documents may leave out any of it, so these px
 * stay as they are.
 */
export function getGraphBaseConfig(geometry: ShapeGeometry): DrawingConfig {
  const { w, h } = geometry.createRectData()
  return {
    prst: geometry.getPresetType(),
    left: 100,
    top: 100,
    width: w,
    height: h,
    flip_h: false,
    flip_v: false,
    deg: 0,
    paddingLeft: 2,
    paddingTop: 4,
    paddingRight: 2,
    paddingBottom: 0,
    customized_points: {},
    ...geometry.getDefaultPathConfig(),
  }
}

export function getImageBaseConfig(geometry: ShapeGeometry, config: DrawingConfig): DrawingConfig {
  return {
    ...getGraphBaseConfig(geometry),
    ...(config.file_type === 'binary' && { width: 24, height: 24 }),
    ...pictureStrokeAndFill,
    crop: noCrop,
  }
}

/**
 * Changes the config itself, and gives it back: a negative size, which means that the drawing is mirrored, becomes a flip,
 * and a crop that is a list rather than a record by sides is dropped.
 */
export function ensureShapeConfig(config: DrawingConfig): DrawingConfig {
  const writable: { -readonly [K in keyof DrawingConfig]: DrawingConfig[K] } = config
  if (config.width && config.width < 0) {
    writable.width = -config.width
    writable.flip_h = !config.flip_h
  }
  if (config.height && config.height < 0) {
    writable.height = -config.height
    writable.flip_v = !config.flip_v
  }
  if (Array.isArray(config.crop)) delete writable.crop
  return config
}
