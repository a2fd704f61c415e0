import type { GeometryDefinition } from '#office/drawing/geometry/shape-definition.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import type { ChartJson } from './chart/chart-json.ts'
import type { PaintColor } from './color/paint-color.ts'

/** Where a figure stands, in px. The unrotated box is turned and mirrored about its centre. */
export interface Box {
  readonly left: number
  readonly top: number
  readonly width: number
  readonly height: number
  /** clockwise */
  readonly deg: number
  readonly flipH: boolean
  readonly flipV: boolean
}

export interface Outline {
  /** the shape type under which drawings know it */
  readonly type: string
  readonly adjustValues?: Readonly<Record<string, number>>
  /** of a type that the drawing brings along */
  readonly definition?: GeometryDefinition
}

/** Parts cut away at each side, in 1/100000 of the picture; negative ones leave room instead. */
export interface Crop {
  readonly l: number
  readonly t: number
  readonly r: number
  readonly b: number
}

export interface PictureSource {
  /** the name by which the page asks for it */
  readonly name: string
  readonly crop?: Crop
}

/** Undefined stands for no fill. */
export type Fill = PaintColor | PictureSource | undefined

export function isPicture(fill: Fill): fill is PictureSource {
  return fill !== undefined && 'name' in fill
}

export type LineEnd = 'none' | 'triangle' | 'stealth' | 'diamond' | 'oval' | 'arrow'

export interface Line extends PaintColor {
  /** px */
  readonly width: number
  /** px of strokes and gaps in turn */
  readonly dashes?: readonly number[]
  readonly start: LineEnd
  readonly end: LineEnd
}

/** Letters drawn to fill a shape. They are shown as text of about that size. */
export interface WordArt {
  readonly words: string
  /** pt */
  readonly size: number
  readonly font?: string
}

export interface FigureText {
  /** `w:txbxContent`, or a text body with paragraphs of drawings */
  readonly content: XmlElement | WordArt
  readonly anchor: 't' | 'ctr' | 'b'
  /** px */
  readonly insets: { left: number; top: number; right: number; bottom: number }
  /** The text doesn't turn with its shape. */
  readonly isUpright?: boolean
  /** "#rrggbb" where the text itself names no colour */
  readonly color?: string
}

/** A shape, line or picture of any office file. */
export interface ShapeFigure {
  readonly kind: 'shape'
  readonly box: Box
  readonly outline: Outline
  readonly fill: Fill
  readonly line?: Line
  readonly text?: FigureText
}

export interface ChartFigure {
  readonly kind: 'chart'
  readonly box: Box
  readonly chart: ChartJson
}

export type Figure = ShapeFigure | ChartFigure

/** Whether an outline is a mere line, which can have arrow heads but no inside. */
export function isLineOutline({ type }: Outline): boolean {
  return /^(?:line|lineInv|connect_line|(?:straight|bent|curved)Connector\d)$/.test(type)
}
