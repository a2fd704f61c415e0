import type { Point } from '#common/point.ts'
import type { BinaryView } from '../container/binary-view.ts'
import { quarterHandle } from '../drawing/geometry/quarter-handle.ts'
import { emuFromTwips } from '../drawing/units.ts'
import { makeList } from './number-list.ts'
import { filledFlag, option, pathKinds, strokedFlag } from './option-numbers.ts'
import type { ArtBox, Shape } from './shape.ts'
import { ShapeOptions } from './shape-options.ts'

/** The kinds of objects, by the number that shapes have for them: 0 for those that bring an outline along. */
const presets = {
  line: 20,
  rectangle: 1,
  roundRectangle: 2,
  ellipse: 3,
  arc: 0,
  outline: 0,
  text: 202,
} as const

export type OlderObjectKind = keyof typeof presets

/** What is special about each kind. Points count from the corner of the object's box. */
export type OlderForm =
  | { readonly kind: 'rectangle' | 'roundRectangle' | 'ellipse' | 'text' }
  | { readonly kind: 'line'; readonly points: readonly Point[] }
  | {
      readonly kind: 'outline'
      readonly points: readonly Point[]
      /** Its last corner leads to the first one. */
      readonly isClosed: boolean
    }
  | ArcForm

/** A quarter of an ellipse, which is drawn counter-clockwise: whether it ends to the right of where it begins, and below it */
interface ArcForm {
  readonly kind: 'arc'
  readonly runsRight: boolean
  readonly runsDown: boolean
}

/** An object of the drawings that texts had before 1997. Lengths are 1/20 pt, colours 0xbbggrr. */
export interface OlderObject {
  readonly form: OlderForm
  readonly box: ArtBox
  /** Undefined where nothing is drawn around it. */
  readonly line: OlderLine | undefined
  readonly fillColor: number | undefined
  /** between its edge and its text */
  readonly margin: number | undefined
}

export interface OlderLine {
  readonly color: number
  readonly width: number
  readonly dash: OlderDash
  readonly startsPointed: boolean
  readonly endsPointed: boolean
}

/** The ways that a line is dashed, by the number that shapes have for them. */
const dashes = { none: 0, dash: 6, dot: 5, dashDot: 8, dashDotDot: 10 } as const

export type OlderDash = keyof typeof dashes

/** The object as a shape of today. */
export function olderShape(object: OlderObject): Shape {
  const { form, box, line, fillColor, margin } = object
  const [start, end] = form.kind === 'line' ? form.points : []
  const values: [id: number, value: number | undefined][] = [
    [option.pathRight, box.width],
    [option.pathBottom, box.height],
    [option.lineFlags, flagOf(strokedFlag, line !== undefined)],
    [option.fillFlags, flagOf(filledFlag, fillColor !== undefined)],
    [option.fillColor, fillColor],
    [option.lineColor, line?.color],
    [option.lineWidth, line && emuFromTwips(Math.max(1, line.width))],
    [option.lineDashes, line && dashes[line.dash]],
    [option.lineStart, line?.startsPointed ? 1 : 0],
    [option.lineEnd, line?.endsPointed ? 1 : 0],
  ]
  if (margin !== undefined) {
    for (const side of textSides) values.push([side, emuFromTwips(margin)])
  }
  const data = new Map<number, BinaryView>()
  if (form.kind === 'arc') {
    values.push([option.pathKind, pathKinds.openCurves])
    data.set(option.pathPoints, listPoints(arcPoints(form, box)))
  } else if (form.kind === 'outline') {
    values.push([option.pathKind, form.isClosed ? pathKinds.closedLines : pathKinds.openLines])
    data.set(option.pathPoints, listPoints(form.points))
  }
  const known = values.filter((entry): entry is [number, number] => entry[1] !== undefined)
  return {
    id: 0,
    preset: presets[form.kind],
    flipH: start !== undefined && end !== undefined && end.x < start.x,
    flipV: start !== undefined && end !== undefined && end.y < start.y,
    options: new ShapeOptions(new Map(known), data),
    members: [],
    box,
    isBackground: false,
  }
}

const textSides = [option.textLeft, option.textTop, option.textRight, option.textBottom]

/** The upper half says which flags count. */
const flagOf = (bit: number, isSet: boolean) => (bit << 16) | (isSet ? bit : 0)

function arcPoints({ runsRight, runsDown }: ArcForm, { width, height }: ArtBox): Point[] {
  const start = { x: runsRight ? 0 : width, y: runsDown ? 0 : height }
  const end = { x: width - start.x, y: height - start.y }
  // Counter-clockwise, an arc leaves the left or right end of its ellipse upright, and the top or bottom level.
  const beginsUpright = runsRight === runsDown
  const corner = beginsUpright ? { x: start.x, y: end.y } : { x: end.x, y: start.y }
  const towards = (from: Point) => ({
    x: Math.round(from.x + (corner.x - from.x) * quarterHandle),
    y: Math.round(from.y + (corner.y - from.y) * quarterHandle),
  })
  return [start, towards(start), towards(end), end]
}

const listPoints = (points: readonly Point[]) =>
  makeList(
    points.map(({ x, y }) => [x, y]),
    4,
  )
