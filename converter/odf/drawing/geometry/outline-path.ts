import type { Point } from '#common/point.ts'
import { makeElement } from '../../../xml/make-element.ts'
import type { XmlElement } from '../../../xml/xml-element.ts'

/** The coordinates that an outline is written in, all of which fill the shape's box. */
export interface ViewBox {
  readonly left: number
  readonly top: number
  readonly width: number
  readonly height: number
}

/** Reads `svg:viewBox`. One side may be 0, as of a straight line. Undefined where both are. */
export function readViewBox(text: string | undefined): ViewBox | undefined {
  const [left = 0, top = 0, width = 0, height = 0] = (text ?? '')
    .trim()
    .split(/[\s,]+/)
    .map(number => Number(number) || 0)
  if (width <= 0 && height <= 0) return undefined
  return { left, top, width: Math.max(0, width), height: Math.max(0, height) }
}

type PathFill = 'none' | 'darken' | 'darkenLess' | 'lighten' | 'lightenLess'

/** Modern files have only whole numbers in paths: an outline in a box of fractional size is written in thousandths. */
const fineScale = 1000

/** Collects the commands of an outline and writes them as `a:path` elements. */
export class OutlinePath {
  readonly paths: XmlElement[] = []
  current: Point = { x: 0, y: 0 }
  /** how the part is painted that is being drawn; `finish` sets both back */
  fill: PathFill | undefined
  isStroked = true
  readonly #box: ViewBox
  readonly #scale: number
  #start: Point = this.current
  #commands: XmlElement[] = []

  constructor(box: ViewBox) {
    this.#box = box
    this.#scale = Number.isInteger(box.width) && Number.isInteger(box.height) ? 1 : fineScale
  }

  moveTo(point: Point): void {
    this.#add('a:moveTo', [point])
    this.#start = point
  }

  lineTo(point: Point): void {
    if (this.#commands.length === 0) this.moveTo(point)
    else this.#add('a:lnTo', [point])
  }

  quadTo(control: Point, end: Point): void {
    this.#add('a:quadBezTo', [control, end])
  }

  curveTo(first: Point, second: Point, end: Point): void {
    this.#add('a:cubicBezTo', [first, second, end])
  }

  /** Angles are those of modern files, in 1/60000 degree clockwise; `end` is where the arc leads. */
  arcTo(radii: Point, start: number, sweep: number, end: Point): void {
    this.#commands.push(
      makeElement('a:arcTo', {
        wR: radii.x * this.#scale,
        hR: radii.y * this.#scale,
        stAng: start,
        swAng: sweep,
      }),
    )
    this.current = end
  }

  close(): void {
    if (this.#commands.length === 0) return
    this.#commands.push(makeElement('a:close'))
    this.current = this.#start
  }

  /** Ends a part that is painted in its own way. */
  finish(): void {
    if (this.#commands.length > 0) {
      const { width, height } = this.#box
      const size = { w: width * this.#scale, h: height * this.#scale }
      const look = { fill: this.fill, stroke: this.isStroked ? undefined : 0 }
      this.paths.push(makeElement('a:path', { ...size, ...look }, this.#commands))
    }
    this.#commands = []
    this.fill = undefined
    this.isStroked = true
  }

  #add(name: string, points: readonly Point[]): void {
    const { left, top } = this.#box
    const children = points.map(({ x, y }) =>
      makeElement('a:pt', { x: (x - left) * this.#scale, y: (y - top) * this.#scale }),
    )
    this.#commands.push(makeElement(name, {}, children))
    this.current = points.at(-1)!
  }
}

/** The outline as modern files have one of their own. */
export function customGeometry(paths: readonly XmlElement[], textArea?: XmlElement): XmlElement {
  return makeElement('a:custGeom', {}, [textArea, makeElement('a:pathLst', {}, paths)])
}
