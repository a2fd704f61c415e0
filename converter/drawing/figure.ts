import type { Size } from '#common/size.ts'
import type { GeometryDefinition } from '#office/drawing/geometry/stored-outline.ts'
import type { Relationship } from '../container/office-package.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import type { ChartJson } from './chart/chart-json.ts'
import type { ChartPart } from './chart/chart-part.ts'
import type { PaintColor } from './color/paint-color.ts'
import type { LetterForm, LetterWarp } from './lettering/letter-forms.ts'
import type { PictureLook } from './read-picture-look.ts'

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
  /** the name that the engine has for it, such as "rect_round" */
  readonly type: string
  readonly adjustValues?: Readonly<Record<string, number>>
  /** the outline itself, where it is described instead of named */
  readonly definition?: GeometryDefinition
}

/** Parts cut away at each side, in 1/100000 of the picture; negative ones leave room instead. */
export interface Crop {
  readonly l: number
  readonly t: number
  readonly r: number
  readonly b: number
}

export interface PictureSource extends PictureLook {
  /** the name by which the page asks for the picture */
  readonly name: string
  /** The format has no transparency, as in JPEG. */
  readonly isOpaque?: boolean
  /** The picture shows strokes of a marker pen: it darkens what it covers instead of hiding it. */
  readonly darkens?: boolean
  readonly crop?: Crop
  readonly tiles?: Tiles
  /** The picture doesn't turn with its shape, and fills the upright box around it. */
  readonly isUpright?: boolean
  /** how the shape of such an upright picture is turned and mirrored */
  readonly turnedBack?: Turn
  /** The picture fills a whole group: each member shows the piece that lies at its place. */
  readonly isOfGroup?: boolean
  /** for a member of such a group: where the whole picture lies */
  readonly spread?: Spread
}

export type Turn = Pick<Box, 'deg' | 'flipH' | 'flipV'>

/** The box of a group's picture, from the middle of one member, in widths and heights of that member. */
export interface Spread extends Size {
  readonly left: number
  readonly top: number
  /** how the member is turned and mirrored, while the picture isn't */
  readonly turn: Turn
}

/** A picture that is laid out side by side instead of filling the shape. */
export interface Tiles {
  /** px */
  readonly width: number
  readonly height: number
  /** of the first one, from the shape's upper left corner */
  readonly left: number
  readonly top: number
}

export interface GradientStop extends PaintColor {
  /** 0 at the gradient's start, 1 at its end */
  readonly at: number
}

/** Where a box lies in a shape, as shares of its width and height from its upper left corner. */
export interface ShareBox {
  readonly left: number
  readonly top: number
  readonly right: number
  readonly bottom: number
}

export interface Gradient {
  readonly kind: 'gradient'
  readonly stops: readonly GradientStop[]
  /** clockwise, where the colours follow a line; 0 runs to the right */
  readonly deg: number
  /** `deg` is meant for a square: in other shapes, the line leans as their diagonal does. */
  readonly isScaled: boolean
  /** The gradient doesn't turn with the shape. */
  readonly isUpright?: boolean
  /** where the first colour lies when the others surround it, as shares of the shape's size */
  readonly focus?: { readonly x: number; readonly y: number }
  /** The colours surround the focus in rectangles. */
  readonly isSquare?: boolean
  /** The colours surround the focus in true circles, and the last one goes through the corners of this box. */
  readonly ring?: ShareBox
  /** the area around the focus of such circles that has the first colour, as shares of the shape's size */
  readonly core?: Size
}

/** Lines that are far enough apart to be seen one by one */
export interface Hatch {
  /** px */
  readonly distance: number
  /** clockwise */
  readonly deg: number
  /** in how many directions they run */
  readonly directions: number
}

/** Lines or dots of one colour on another. */
export interface Pattern {
  readonly kind: 'pattern'
  /** as office files name it: "ltUpDiag", "pct20" */
  readonly name: string
  /** instead of what the name stands for */
  readonly hatch?: Hatch
  readonly ink: PaintColor
  readonly ground: PaintColor
}

/** A gradient or pattern; `color` is the plain colour that comes nearest to it. */
export interface BlendedPaint extends PaintColor {
  readonly blend: Gradient | Pattern
}

/** Undefined stands for no fill. */
export type Fill = PaintColor | BlendedPaint | PictureSource | undefined

export function isPicture(fill: Fill): fill is PictureSource {
  return fill !== undefined && 'name' in fill
}

/** A bar stands across the line, as dimension lines have it. */
export type LineEnd = 'none' | 'triangle' | 'stealth' | 'diamond' | 'oval' | 'arrow' | 'bar'

export const isArrowhead = (end: LineEnd | undefined): boolean =>
  end !== undefined && end !== 'none' && end !== 'bar'

export interface Line extends PaintColor {
  /** px */
  readonly width: number
  /** px of strokes and gaps in turn */
  readonly dashes?: readonly number[]
  /** of corners; pointed when left out */
  readonly join?: 'round' | 'bevel'
  /** of ends and dashes; they are cut off straight when left out */
  readonly cap?: 'round' | 'square'
  /** what it is painted with when it has more than one colour */
  readonly blend?: Gradient | Pattern
  /** The line lies outside the figure's edge, as that of pictures does, instead of half inside. */
  readonly isAround?: boolean
  readonly start: LineEnd
  readonly end: LineEnd
  /** of the heads, where the file gives them */
  readonly startSize?: HeadSize
  readonly endSize?: HeadSize
}

/** In widths of the line. */
export interface HeadSize {
  readonly width: number
  readonly length: number
}

/** The shadow of a figure on what is behind it. */
export interface Shadow extends PaintColor {
  /** px */
  readonly distance: number
  /** where it falls, clockwise; 0 is to the right */
  readonly deg: number
  /** px over which its edge fades */
  readonly blur: number
  /** by how much the shadow is larger than the figure, as a share of the figure's size */
  readonly growth?: number
  /** The shadow's direction turns with the figure. */
  readonly turns: boolean
}

/** What is seen of a figure on a shining ground below it. */
export interface Reflection {
  /** px between the figure and its reflection */
  readonly distance: number
  /** at the edge next to the figure; the reflection fades from there on */
  readonly opacity: number
  /** share of the figure that is seen in it */
  readonly reach: number
}

/** The shadow of letters that fill a shape: the same letters once more behind them, in one colour. */
export interface CastCopy extends PaintColor {
  /** from their own place to the copy's, in px of their shape, as SVG writes it */
  readonly matrix: readonly [number, number, number, number, number, number]
}

/** Letters drawn to fill a shape. */
export interface WordArt {
  readonly words: string
  /** pt of text that takes up about as much room */
  readonly size: number
  readonly font?: string
  readonly isBold?: boolean
  readonly isItalic?: boolean
  /** Without a form the letters fill their box evenly. */
  readonly form?: LetterForm
  /** px of letters that keep their size instead of filling the box */
  readonly ownSize?: number
  /** where shorter lines stand beside the longest; in the middle without it */
  readonly align?: 'left' | 'right'
  readonly fill?: Fill
  readonly line?: Line
  /** back to front */
  readonly shadows?: readonly CastCopy[]
}

/** px */
export interface Sides {
  readonly left: number
  readonly top: number
  readonly right: number
  readonly bottom: number
}

export interface FigureText {
  /** `w:txbxContent`, or a text body with paragraphs of drawings */
  readonly content: XmlElement | WordArt
  readonly anchor: 't' | 'ctr' | 'b'
  readonly insets: Sides
  /** clockwise, on from how the shape is turned */
  readonly turn?: number
  /**
   * px from the sides of the shape to the area for the text, where the file gives that area instead of leaving it to the
   * outline. The sides are turned with the text: `left` is where its lines begin.
   */
  readonly room?: Sides
  readonly warp?: LetterWarp
  /** how much larger letters, lines and spaces are than `content` says; `insets` and `room` are as large already */
  readonly scale?: number
  /** The letters stand below each other, in columns from the right. */
  readonly inColumns?: boolean
  /** The text doesn't turn with its shape. */
  readonly isUpright?: boolean
  /** "#rrggbb" where the text itself names no colour */
  readonly color?: string
  /** "#rrggbb" behind the text */
  readonly ground?: string
  /** the font where the text itself names none */
  readonly font?: string
  /** the shadow that the letters throw on the shape */
  readonly shadow?: Shadow
  /** what the text's links refer to */
  readonly relationships?: ReadonlyMap<string, Relationship>
}

/** A shape, line or picture of any office file. */
export interface ShapeFigure {
  readonly kind: 'shape'
  readonly box: Box
  readonly outline: Outline
  readonly fill: Fill
  readonly line?: Line
  readonly shadow?: Shadow
  readonly reflection?: Reflection
  /** The figure fades towards its outline; so many px inside, it is half transparent. */
  readonly softEdge?: number
  /** the shadow that the figure's edge throws on the figure itself */
  readonly innerShadow?: Shadow
  readonly text?: FigureText
}

/** Whether a figure has effects that the engine can't draw: a picture takes its place. */
export const isFaded = ({ softEdge, innerShadow }: ShapeFigure): boolean =>
  softEdge !== undefined || innerShadow !== undefined

export interface ChartFigure {
  readonly kind: 'chart'
  readonly box: Box
  readonly chart: ChartJson
  /** what it was read from */
  readonly part: ChartPart
}

export type Figure = ShapeFigure | ChartFigure

/** Whether an outline is a mere line, which can have arrow heads but no inside. */
export function isLineOutline({ type }: Outline): boolean {
  return /^(?:line|lineInv|connect_line|(?:straight|bent|curved)Connector\d)$/.test(type)
}
