import { sum } from 'es-toolkit'
import { pxPerInch } from '#common/css-units.ts'
import { combined, identity, type Matrix, mapped, scaleOf } from '#common/matrix.ts'
import type { Point } from '#common/point.ts'
import { type Bitmap, cutOut, isBlack, withoutNeighbours } from './bitmap.ts'
import { type BlendMode, fillOfOperation, patternInvert } from './blending.ts'
import { type Corner, courseOfTriangle } from './color-course.ts'
import { type Box, deviceMatrix, mmPerInch, textMatrix, type UnitMapping } from './coordinates.ts'
import { drawText } from './draw-text.ts'
import { Inversions } from './inversions.ts'
import { MixedPictures } from './mixed-pictures.ts'
import { type ArcEnd, everywhere, Outline, short, writeMatrix } from './outline.ts'
import { type Device, firstState, type PainterState } from './painter-state.ts'
import { SideBySide } from './side-by-side.ts'
import { SvgDrawing } from './svg-drawing.ts'
import { fillOf, strokeAttributes } from './tool-attributes.ts'
import { ToolList } from './tool-list.ts'
import { type Brush, blackPen, noBrush, noPen, type Pen, solidBrush } from './tools.ts'

export interface TextOptions {
  /** from each letter to the next, in the drawing's units */
  readonly advances?: readonly number[]
  readonly box?: Box | undefined
  /** The box around the text is filled with the colour of the background. */
  readonly fillsBox?: boolean
  /** Nothing of the text is seen outside its box. */
  readonly isClipped?: boolean
  readonly isRightToLeft?: boolean
}

/** How an area comes together with the clip before it. */
export type ClipMeeting = 'replace' | 'both' | 'either' | 'without'

/** Carries out the commands that the drawings' file formats have in common. */
export class Painter {
  readonly drawing: SvgDrawing
  readonly tools = new ToolList()
  readonly #saved: PainterState[] = []
  readonly #pixelsPerMm: Point
  /** Patterns are as large as on a screen, however fine the device was. */
  readonly #pointSize: number
  /** Kept after its description until it is painted or used as a clip. */
  #path: Outline | undefined
  /** Meanwhile shapes belong to the path and aren't painted. */
  #isPathDescribed = false
  /** The path's last line ends at the position. */
  #isPathOpen = false
  #matrix: Matrix
  #state: PainterState
  readonly #inversions: Inversions
  readonly #mixedPictures: MixedPictures
  readonly #areas = new SideBySide()

  constructor(device: Device, drawing = new SvgDrawing()) {
    const { pixelsPerMm } = device
    this.drawing = drawing
    this.#inversions = new Inversions(drawing)
    this.#mixedPictures = new MixedPictures(drawing)
    this.#pixelsPerMm = pixelsPerMm
    this.#pointSize = Math.max(1, (pixelsPerMm.x * mmPerInch) / pxPerInch)
    this.#state = firstState(device)
    this.#matrix = deviceMatrix(this.#state.mapping, pixelsPerMm)
  }

  get state(): PainterState {
    return this.#state
  }

  set(change: Partial<PainterState>): void {
    this.#state = { ...this.#state, ...change }
  }

  setMapping(change: Partial<UnitMapping>): void {
    const mapping = { ...this.#state.mapping, ...change }
    this.set({ mapping })
    this.#matrix = deviceMatrix(mapping, this.#pixelsPerMm)
  }

  scale(key: 'windowSize' | 'viewportSize', by: Point): void {
    const { x, y } = this.#state.mapping[key]
    this.setMapping({ [key]: { x: x * by.x, y: y * by.y } })
  }

  save(): void {
    this.#saved.push(this.#state)
  }

  /** Negative counts back from the last one saved, positive from the first. */
  restore(which: number): void {
    const index = which < 0 ? this.#saved.length + which : which - 1
    const state = this.#saved[index]
    if (!state) return
    this.#saved.length = index
    this.#state = state
    this.setMapping({})
  }

  /** Draws with the tool from now on. */
  select(number: number): void {
    const tool = this.tools.find(number)
    if (tool?.kind === 'pen') this.set({ pen: tool })
    if (tool?.kind === 'brush') this.set({ brush: tool })
    if (tool?.kind === 'font') this.set({ font: tool })
  }

  // Lines and areas

  moveTo(position: Point): void {
    this.set({ position })
    this.#isPathOpen = false
  }

  /** On from the position. */
  linesTo(points: readonly Point[]): void {
    this.#goOn(points, outline => outline.lineTo(this.#matrix, points))
  }

  curvesTo(points: readonly Point[]): void {
    this.#goOn(points, outline => outline.curveTo(this.#matrix, points))
  }

  arcTo(box: Box, start: Point, end: Point): void {
    const draw = (outline: Outline) =>
      outline.arc(this.#matrix, box, start, end, this.#state.isClockwise, 'joined')
    // The first drawing only tells where the arc ends.
    this.#goOn([draw(new Outline())], draw)
  }

  manyLines(lines: readonly (readonly Point[])[]): void {
    this.#stroke(outline => {
      for (const [first, ...others] of lines) {
        if (!first) continue
        outline.moveTo(this.#matrix, first)
        outline.lineTo(this.#matrix, others)
      }
    })
  }

  curves(points: readonly Point[]): void {
    const [first, ...others] = points
    if (!first) return
    this.#stroke(outline => {
      outline.moveTo(this.#matrix, first)
      outline.curveTo(this.#matrix, others)
    })
  }

  polygons(polygons: readonly (readonly Point[])[]): void {
    this.#fill(outline => {
      for (const points of polygons) outline.polygon(this.#matrix, points)
    })
  }

  rectangle(box: Box): void {
    const { pen, brush } = this.#state
    const isLine = box.left === box.right || box.top === box.bottom
    const isFilledAlone = !this.#isPathDescribed && pen.style === noPen.style
    // Programs fill boxes without width for the lines of a table.
    if (isLine && isFilledAlone && brush.color) {
      const outline = new Outline()
      outline.rectangle(this.#matrix, box)
      this.#paint(outline, { ...blackPen, color: brush.color }, noBrush)
      return
    }
    this.#fill(outline => outline.rectangle(this.#matrix, box))
  }

  roundRectangle(box: Box, corner: Point): void {
    this.#fill(outline => outline.roundRectangle(this.#matrix, box, corner))
  }

  ellipse(box: Box): void {
    this.#fill(outline => outline.ellipse(this.#matrix, box))
  }

  arc(box: Box, start: Point, end: Point, kind: ArcEnd): void {
    const draw = (outline: Outline) => {
      outline.arc(this.#matrix, box, start, end, this.#state.isClockwise, kind)
    }
    if (kind === 'open') this.#stroke(draw)
    else this.#fill(draw)
  }

  /** Fills boxes without drawing their outline. */
  fillBoxes(boxes: readonly Box[], brush = this.#state.brush): void {
    const outline = new Outline()
    for (const box of boxes) outline.rectangle(this.#matrix, box)
    this.#paint(outline, noPen, brush)
  }

  /** Fills a box as a raster operation does that needs no picture. */
  fillByOperation(operation: number, box: Box): void {
    const fill = fillOfOperation(operation)
    if (!fill) return
    const { brush, mixing } = this.#state
    this.set({ mixing: operation === patternInvert ? 'inverts' : 'covers' })
    this.fillBoxes([box], fill === 'brush' ? brush : solidBrush(fill))
    this.set({ mixing })
  }

  fillGradient(box: Box, isVertical: boolean, from: string, to: string): void {
    const outline = new Outline()
    outline.rectangle(this.#matrix, box)
    const fill = this.drawing.defineGradient(isVertical, from, to)
    this.drawing.add(`<path d="${outline.text}" fill="${fill}"/>`, this.#state.clip)
  }

  /** Colours run from corner to corner. */
  fillTriangle([a, b, c]: readonly [Corner, Corner, Corner]): void {
    const turn = (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y)
    if (turn === 0) return
    // All go round the same way, so that none is a hole in another one where they are joined.
    const [second, third] = turn > 0 ? [b, c] : [c, b]
    const outline = new Outline()
    outline.polygon(this.#matrix, [a, second, third])
    const placed = (corner: Corner) => ({ ...corner, ...mapped(this.#matrix, corner) })
    const course = courseOfTriangle([placed(a), placed(second), placed(third)])
    const fill = this.drawing.defineCourse(course)
    // Smooth edges would leave gaps between triangles that stand side by side.
    const look = `fill="${fill}" shape-rendering="crispEdges"`
    this.drawing.addToArea(outline.text, look, this.#state.clip)
  }

  // Paths

  beginPath(): void {
    this.#path = new Outline()
    this.#isPathDescribed = true
    this.#isPathOpen = false
  }

  endPath(): void {
    this.#isPathDescribed = false
  }

  closeFigure(): void {
    this.#path?.close()
    this.#isPathOpen = false
  }

  abortPath(): void {
    this.#path = undefined
    this.#isPathDescribed = false
  }

  paintPath({ isStroked, isFilled }: { isStroked: boolean; isFilled: boolean }): void {
    const { pen, brush } = this.#state
    if (this.#path) this.#paint(this.#path, isStroked ? pen : noPen, isFilled ? brush : noBrush)
    this.abortPath()
  }

  // The area that may be painted on

  clipToPath(meeting: ClipMeeting): void {
    if (this.#path) this.#clip(this.#path, meeting)
    this.abortPath()
  }

  clipToBox(box: Box, meeting: ClipMeeting = 'both'): void {
    const outline = new Outline()
    outline.rectangle(this.#matrix, box)
    this.#clip(outline, meeting)
  }

  /** For a box that may be in pixels or in the drawing's units: nothing is cut off that either would show. */
  clipToWidestBox(box: Box): void {
    const start = mapped(this.#matrix, { x: box.left, y: box.top })
    const end = mapped(this.#matrix, { x: box.right, y: box.bottom })
    const left = Math.min(box.left, start.x, end.x)
    const top = Math.min(box.top, start.y, end.y)
    const right = Math.max(box.right, start.x, end.x)
    const bottom = Math.max(box.bottom, start.y, end.y)
    this.clipToRegion([{ left, top, right, bottom }], 'both')
  }

  /** The boxes are in pixels. */
  clipToRegion(boxes: readonly Box[], meeting: ClipMeeting): void {
    const outline = new Outline()
    for (const box of boxes) outline.rectangle(identity, box)
    this.#clip(outline, meeting)
  }

  // Texts and pictures

  text(text: string, at: Point, options: TextOptions): void {
    const { advances = [], box, fillsBox, isClipped } = options
    const before = this.#state
    const { position, font, textAlign } = before
    if (box && fillsBox) this.fillBoxes([box], solidBrush(before.backgroundColor))
    if (box && isClipped) this.clipToBox(box)
    const origin = textAlign.goesOn ? position : at
    const matrix = textMatrix(this.#matrix, origin, font.escapement / 10)
    const isRightToLeft = options.isRightToLeft || textAlign.isRightToLeft
    const drawn = drawText(text, before, { matrix, advances, isRightToLeft })
    if (drawn) this.drawing.add(drawn, this.#state.clip)
    this.set({ clip: before.clip })
    const length = sum(advances)
    if (textAlign.goesOn && length) {
      this.set({ position: { x: position.x + length, y: position.y } })
    }
  }

  /** Shows a part of the bitmap, counted from its top, in the box `target`. */
  picture(
    bitmap: Bitmap,
    part: Box,
    target: Box,
    blending: BlendMode | undefined,
    opacity = 1,
  ): void {
    // Black changes nothing where it is added, but would stay black on a drawing without a ground.
    if (blending === 'screen' && isBlack(bitmap)) return
    const source = blending ? withoutNeighbours(part, bitmap) : part
    const [width, height] = [source.right - source.left, source.bottom - source.top]
    const [across, down] = [target.right - target.left, target.bottom - target.top]
    const area = combined(this.#matrix, [across, 0, 0, down, target.left, target.top])
    const place = combined(area, [1 / width, 0, 0, 1 / height, 0, 0])
    if (!place.every(Number.isFinite)) return
    const shown = cutOut(this.drawing.imageElement(bitmap), source)
    const look = opacity < 1 ? ` opacity="${short(opacity)}"` : ''
    const element = `<g transform="${writeMatrix(place)}"${look}>${shown}</g>`
    const { clip } = this.#state
    this.#mixedPictures.add({ element, area: writeMatrix(area), clip }, blending)
  }

  #goOn(points: readonly Point[], draw: (outline: Outline) => void): void {
    const { position } = this.#state
    const last = points.at(-1)
    if (!last) return
    this.#stroke(outline => {
      if (!this.#isPathDescribed || !this.#isPathOpen) outline.moveTo(this.#matrix, position)
      draw(outline)
    })
    this.set({ position: last })
    this.#isPathOpen = true
  }

  #stroke(draw: (outline: Outline) => void): void {
    this.#draw(draw, noBrush)
  }

  #fill(draw: (outline: Outline) => void): void {
    this.#draw(draw, this.#state.brush)
  }

  #draw(draw: (outline: Outline) => void, brush: Brush): void {
    if (this.#isPathDescribed && this.#path) {
      draw(this.#path)
      return
    }
    const outline = new Outline()
    draw(outline)
    this.#paint(outline, this.#state.pen, brush)
  }

  #paint({ text }: Outline, pen: Pen, brush: Brush): void {
    const { fillRule, clip, mixing } = this.#state
    if (mixing === 'vanishes') return
    const stroke = strokeAttributes(pen, scaleOf(this.#matrix))
    const fill = fillOf(brush, { ...this.#state, pointSize: this.#pointSize }, this.drawing)
    if (text === '' || (stroke === '' && fill === 'none')) return
    // An area that restores inverted colours has to be written exactly as the one that inverted them.
    const isBeside = stroke === '' && mixing !== 'inverts' && this.#areas.add(text, fill)
    const edge = isBeside ? seamlessEdge(fill) : stroke
    const element = `<path d="${text}" fill="${fill}" fill-rule="${fillRule}"${edge}/>`
    if (mixing === 'inverts') this.#inversions.add(element, clip)
    else this.drawing.add(element, clip)
  }

  #clip({ text }: Outline, meeting: ClipMeeting): void {
    const { fillRule, clip } = this.#state
    if (meeting === 'either') {
      // Without a clip, everything may be painted on already.
      if (!clip) return
      const other = this.drawing.defineClip(text, fillRule, undefined)
      this.set({ clip: this.drawing.joinClips(clip, other) })
      return
    }
    const [path, rule] = meeting === 'without' ? [everywhere + text, 'evenodd'] : [text, fillRule]
    const former = meeting === 'replace' ? undefined : clip
    this.set({ clip: this.drawing.defineClip(path, rule, former) })
  }
}

/** What is below would show through between the smooth edges of two areas. */
const seamlessEdge = (fill: string) => ` stroke="${fill}" vector-effect="non-scaling-stroke"`
