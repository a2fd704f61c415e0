import type { Point } from '#common/point.ts'
import { mixTwo } from '../../drawing/color/paint-color.ts'
import type { Bitmap } from './bitmap.ts'
import { type Box, pixelUnits } from './coordinates.ts'
import { Painter } from './painter.ts'
import type { TextAlign } from './text-align.ts'
import { blackPen, type Font, noPen, plainFont, solidBrush } from './tools.ts'

export type ShapeKind = 'rectangle' | 'roundRectangle' | 'ellipse' | 'arc' | 'polygon' | 'region'

export interface PictShape {
  readonly box: Box
  readonly points?: readonly Point[]
}

/** The part of an ellipse that an arc is, in degrees clockwise from above */
export interface ArcAngles {
  readonly start: number
  readonly sweep: number
}

const noAngles: ArcAngles = { start: 0, sweep: 0 }

/** What is done to a shape, by the number that commands have for it. */
const verbs = { frame: 0, paint: 1, erase: 2, fill: 4 } as const

/** pt of texts that name no size */
const usualLetters = 12
const atBaseline: TextAlign = {
  across: 'start',
  down: 'baseline',
  goesOn: false,
  isRightToLeft: false,
}

/** What lines, areas and texts are drawn with. */
interface PictTools {
  readonly ink: string
  readonly ground: string
  /** how much of an area the pattern of the pen, or of fillings, leaves in the ink */
  readonly penShare: number
  readonly fillShare: number
  readonly penWidth: number
  /** how wide and high the ellipse is that rounds corners */
  readonly corner: Point
}

/** Draws as older Macs did: with one ink, of which patterns leave out a part. */
export class PictPainter {
  readonly painter: Painter
  #space: Box
  #tools: PictTools = {
    ink: '#000000',
    ground: '#ffffff',
    penShare: 1,
    fillShare: 1,
    penWidth: 1,
    corner: { x: 0, y: 0 },
  }
  /** where the last text began */
  textPlace: Point = { x: 0, y: 0 }
  #hasPhoto = false
  readonly fonts = new Map<number, string>()
  /** the shape that was drawn last, by its kind */
  readonly shapes = new Map<ShapeKind, PictShape>()

  constructor(frame: Box) {
    this.#space = frame
    const viewportSize = { x: frame.right - frame.left, y: frame.bottom - frame.top }
    // `pixelUnits` has no use for the pixels of a mm.
    this.painter = new Painter({ pixelsPerMm: { x: 1, y: 1 }, viewportSize, mode: pixelUnits })
    this.painter.set({ font: { ...plainFont, height: -usualLetters }, textAlign: atBaseline })
  }

  /** What the frame shows, in the units of the commands: those of the frame itself, unless the drawing has finer ones. */
  get space(): Box {
    return this.#space
  }

  takeFineSpace(space: Box): void {
    this.#space = space
  }

  take(tools: Partial<PictTools>): void {
    this.#tools = { ...this.#tools, ...tools }
  }

  setFont(change: Partial<Font>): void {
    this.painter.set({ font: { ...this.painter.state.font, ...change } })
  }

  clip(box: Box): void {
    this.painter.set({ clip: undefined })
    this.painter.clipToBox(box)
  }

  moveOrigin({ x, y }: Point): void {
    const { windowOrigin } = this.painter.state.mapping
    this.painter.setMapping({ windowOrigin: { x: windowOrigin.x + x, y: windowOrigin.y + y } })
  }

  line(from: Point, to: Point): void {
    this.#takePen()
    this.painter.moveTo(from)
    this.painter.linesTo([to])
  }

  write(text: string, at: Point): void {
    this.textPlace = at
    this.painter.set({ textColor: this.#tools.ink })
    if (!this.#hasPhoto) this.painter.text(text, at, {})
  }

  /** No text is written after a photo: what follows there is for programs that can't show it. */
  photo(photo: Bitmap, part: Box, target: Box): void {
    this.painter.picture(photo, part, target, undefined)
    this.#hasPhoto = true
  }

  /** `angles` are those of an arc. */
  shape(kind: ShapeKind, verb: number, shape: PictShape, angles = noAngles): void {
    const color = this.#colorFor(verb)
    if (verb === verbs.frame) {
      this.#takePen()
      this.painter.set({ brush: { kind: 'brush', color: null } })
    } else if (color) this.painter.set({ pen: noPen, brush: solidBrush(color) })
    else return
    this.#draw(kind, shape, angles, verb === verbs.frame)
  }

  #takePen(): void {
    const { ink, ground, penShare, penWidth } = this.#tools
    const color = mixTwo(ground, ink, penShare)
    this.painter.set({ pen: { ...blackPen, color, width: penWidth } })
  }

  #colorFor(verb: number): string | undefined {
    const { ink, ground, penShare, fillShare } = this.#tools
    if (verb === verbs.paint) return mixTwo(ground, ink, penShare)
    if (verb === verbs.fill) return mixTwo(ground, ink, fillShare)
    return verb === verbs.erase ? ground : undefined
  }

  #draw(
    kind: ShapeKind,
    { box, points = [] }: PictShape,
    { start, sweep }: ArcAngles,
    isFrame: boolean,
  ): void {
    const { painter } = this
    switch (kind) {
      case 'roundRectangle':
        painter.roundRectangle(box, this.#tools.corner)
        return
      case 'ellipse':
        painter.ellipse(box)
        return
      case 'polygon':
        painter.polygons([points])
        return
      case 'arc': {
        painter.set({ isClockwise: sweep > 0 })
        const end = directionIn(box, start + sweep)
        painter.arc(box, directionIn(box, start), end, isFrame ? 'open' : 'pie')
        return
      }
      default:
        // A region counts as the box around it.
        painter.rectangle(box)
    }
  }
}

/** Degrees count clockwise from above, in the proportions of the box. */
function directionIn({ left, top, right, bottom }: Box, degrees: number): Point {
  const angle = (degrees / 180) * Math.PI
  return {
    x: (left + right) / 2 + ((right - left) / 2) * Math.sin(angle),
    y: (top + bottom) / 2 - ((bottom - top) / 2) * Math.cos(angle),
  }
}
