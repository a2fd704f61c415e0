import type { Point } from '#common/point.ts'
import type {
  OlderDash,
  OlderForm,
  OlderLine,
  OlderObject,
  OlderObjectKind,
} from '../art/older-object.ts'
import type { BinaryView } from '../container/binary-view.ts'
import type { ReadingBudget } from '../container/reading-budget.ts'
import { elementsOfShape } from './floating-shapes.ts'

/** By the number of their kind. The others begin and end groups, of which a box with a line to it is one. */
const kinds: ReadonlyMap<number, OlderObjectKind> = new Map([
  [1, 'line'],
  [2, 'text'],
  [3, 'rectangle'],
  [4, 'ellipse'],
  [5, 'arc'],
  [6, 'outline'],
])
const boxWithLine = 7
const groupEnd = 8

const objectHeadSize = 12
const boxWithLineHeadSize = 20

/** The objects of a drawing, back to front. */
export function readObjects(view: BinaryView, budget: ReadingBudget): OlderObject[] {
  const corners: Point[] = [{ x: 0, y: 0 }]
  const objects: OlderObject[] = []
  for (let at = 0; at + objectHeadSize <= view.length; ) {
    const number = view.u8(at)
    const size = number === boxWithLine ? boxWithLineHeadSize : view.u16(at + 2)
    const object = view.part(at, Math.max(objectHeadSize, size))
    // An outline has four bytes for each of its points.
    budget.addElements(elementsOfShape + (object.length >> 2))
    at += object.length
    const { x, y } = corners.at(-1)!
    const corner = { x: x + object.i16(place.left), y: y + object.i16(place.top) }
    const kind = kinds.get(number)
    if (kind) objects.push(readObject(kind, object, corner))
    else if (number !== groupEnd) corners.push(corner)
    else if (corners.length > 1) corners.pop()
  }
  return objects
}

/** Where an object has what it says: first what all have, then what depends on its kind */
const place = {
  left: 4,
  top: 6,
  width: 8,
  height: 10,
  line: { points: 12, look: 20, start: 28, end: 30 },
  /** of all others */
  ground: { line: 12, fillColor: 24, fillPattern: 28 },
  outline: { start: 30, end: 32, flags: 40, points: 42 },
  box: { flags: 36, margin: 38 },
} as const
/** bytes of the two points of a line */
const pointsSize = 8
/** of an outline */
const closedFlag = 1
/** of a rectangle */
const roundFlag = 1

function readObject(kind: OlderObjectKind, view: BinaryView, { x, y }: Point): OlderObject {
  const box = { left: x, top: y, width: view.i16(place.width), height: view.i16(place.height) }
  if (kind === 'line') {
    const { points, look, start, end } = place.line
    return {
      form: { kind, points: readPoints(view.part(points, pointsSize)) },
      box,
      line: readLine(view.from(look), view.u16(start), view.u16(end)),
      fillColor: undefined,
      margin: undefined,
    }
  }
  if (kind === 'outline') {
    const { start, end, flags, points } = place.outline
    const isClosed = (view.u16(flags) & closedFlag) !== 0
    return {
      form: { kind, points: readPoints(view.from(points)), isClosed },
      box,
      ...readGround(view, view.u16(start), view.u16(end)),
      margin: undefined,
    }
  }
  const flags = view.length > place.box.flags ? view.u16(place.box.flags) : 0
  return {
    form: formOf(kind, flags),
    box,
    ...readGround(view),
    margin: kind === 'text' ? view.u16(place.box.margin) : undefined,
  }
}

function formOf(kind: Exclude<OlderObjectKind, 'line' | 'outline'>, flags: number): OlderForm {
  if (kind === 'rectangle') return { kind: flags & roundFlag ? 'roundRectangle' : kind }
  if (kind !== 'arc') return { kind }
  // One byte is set where it runs left, and the other one where it runs up.
  return { kind, runsRight: (flags & 0xff) === 0, runsDown: flags >> 8 === 0 }
}

function readGround(view: BinaryView, start = 0, end = 0): Pick<OlderObject, 'line' | 'fillColor'> {
  const { line, fillColor, fillPattern } = place.ground
  return {
    line: readLine(view.from(line), start, end),
    fillColor: view.u16(fillPattern) === 0 ? undefined : view.u32(fillColor),
  }
}

const dashes: readonly OlderDash[] = ['none', 'dash', 'dot', 'dashDot', 'dashDotDot']
const hiddenLine = 5
const pointedBits = 3

function readLine(view: BinaryView, start: number, end: number): OlderLine | undefined {
  const dash = view.u16(6)
  if (dash === hiddenLine) return undefined
  return {
    color: view.u32(0),
    width: view.u16(4),
    dash: dashes[dash] ?? 'none',
    startsPointed: (start & pointedBits) !== 0,
    endsPointed: (end & pointedBits) !== 0,
  }
}

function readPoints(view: BinaryView): Point[] {
  return Array.from({ length: view.length >> 2 }, (_, index) => {
    return { x: view.i16(index * 4), y: view.i16(index * 4 + 2) }
  })
}
