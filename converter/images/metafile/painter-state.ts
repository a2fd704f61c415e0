import { identity } from '#common/matrix.ts'
import type { Point } from '#common/point.ts'
import type { Mixing } from './blending.ts'
import type { UnitMapping } from './coordinates.ts'
import { readTextAlign, type TextAlign } from './text-align.ts'
import { type Brush, blackPen, type Font, type Pen, plainFont, whiteBrush } from './tools.ts'

/** What the drawing commands go by. Drawings save it and go back to it. */
export interface PainterState {
  readonly mapping: UnitMapping
  readonly pen: Pen
  readonly brush: Brush
  readonly font: Font
  readonly textColor: string
  readonly backgroundColor: string
  /** Texts and hatches cover what is below them by the colour of the background. */
  readonly isOpaque: boolean
  readonly textAlign: TextAlign
  readonly fillRule: 'evenodd' | 'nonzero'
  /** Arcs run so, and not against the clock. */
  readonly isClockwise: boolean
  readonly mixing: Mixing
  /** where the next line begins, in the drawing's units */
  readonly position: Point
  /** reference to the area that may be painted on */
  readonly clip: string | undefined
}

/** px of the device that the drawing was made for */
export interface Device {
  readonly pixelsPerMm: Point
  readonly viewportSize: Point
  /** the mapping of units to begin with */
  readonly mode: number
}

/** What every drawing begins with. */
export const firstState = ({ viewportSize, mode }: Device): PainterState => ({
  mapping: {
    mode,
    windowOrigin: { x: 0, y: 0 },
    windowSize: viewportSize,
    viewportOrigin: { x: 0, y: 0 },
    viewportSize,
    world: identity,
  },
  pen: blackPen,
  brush: whiteBrush,
  font: plainFont,
  textColor: '#000000',
  backgroundColor: '#ffffff',
  isOpaque: true,
  textAlign: readTextAlign(0),
  fillRule: 'evenodd',
  isClockwise: false,
  mixing: 'covers',
  position: { x: 0, y: 0 },
  clip: undefined,
})
