import { emuFromTwips } from '../../drawing/units.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { Destination } from '../destination.ts'
import { ShapeReader, type WrittenShape } from './shape-reader.ts'

/** The kinds of objects, by the number that shapes have for them. */
const kinds: ReadonlyMap<string, number> = new Map([
  ['dpline', 20],
  ['dprect', 1],
  ['dpellipse', 3],
  ['dparc', 0],
  ['dppolyline', 0],
  ['dptxbx', 202],
  ['dpcallout', 202],
])
const roundedRectangle = 2

/** The way that a line is dashed, by the number that shapes have for it. */
const dashes: ReadonlyMap<string, number> = new Map([
  ['dplinedash', 6],
  ['dplinedot', 5],
  ['dplinedado', 8],
  ['dplinedadodo', 10],
])

const anchorWords: ReadonlyMap<string, string> = new Map([
  ['dobxpage', 'shpbxpage'],
  ['dobxmargin', 'shpbxmargin'],
  ['dobypage', 'shpbypage'],
  ['dobymargin', 'shpbymargin'],
])

/** Where the handles of a curve stand that runs like a quarter of an oval, on the way to its corner. */
const handle = 0.5523

interface Place {
  readonly x: number
  readonly y: number
}

/** One object with what was said of it. */
interface DrawingObject {
  readonly kind: string
  /** The corner of the group around it. */
  readonly corner: Place
  readonly words: Map<string, number>
  readonly points: number[]
  text: readonly XmlElement[] | undefined
}

/** Reads the drawings of the oldest files: a row of objects, of which some stand in groups. */
export class DrawingObjectReader implements Destination {
  readonly #anchor: string[] = []
  readonly #objects: DrawingObject[] = []
  readonly #groups: DrawingObject[] = []
  #current: DrawingObject = newObject('', { x: 0, y: 0 })
  #order = 0

  control(word: string, value = 1): void {
    const { words, points } = this.#current
    if (kinds.has(word)) {
      this.#current = newObject(word, this.#corner())
      this.#objects.push(this.#current)
    } else if (word === 'dpgroup') {
      this.#current = newObject(word, this.#corner())
      this.#groups.push(this.#current)
    } else if (word === 'dpendgroup') {
      this.#groups.pop()
      this.#current = newObject(word, this.#corner())
    } else if (anchorWords.has(word)) this.#anchor.push(anchorWords.get(word)!)
    else if (word === 'dodhgt') this.#order = value
    else if (word === 'dpptx' || word === 'dppty') points.push(value)
    else words.set(word, value)
  }

  text(): void {}

  addText(blocks: readonly XmlElement[]): void {
    this.#current.text = blocks
  }

  /** All objects, back to front. */
  finish(): WrittenShape[] {
    return this.#objects.map((object, index) => {
      const shape = new ShapeReader()
      for (const word of this.#anchor) shape.control(word)
      describe(object, shape)
      shape.control('shpz', this.#order + index)
      if (object.text) shape.addText(object.text)
      return shape.finish()
    })
  }

  #corner(): Place {
    const group = this.#groups.at(-1)
    if (!group) return { x: 0, y: 0 }
    return placeOf(group)
  }
}

const newObject = (kind: string, corner: Place): DrawingObject => ({
  kind,
  corner,
  words: new Map(),
  points: [],
  text: undefined,
})

function placeOf({ corner, words }: DrawingObject): Place {
  return { x: corner.x + (words.get('dpx') ?? 0), y: corner.y + (words.get('dpy') ?? 0) }
}

/** Says the same of `shape` in the words and properties of newer files. */
function describe(object: DrawingObject, shape: ShapeReader): void {
  const { kind, words } = object
  const word = (name: string) => words.get(name) ?? 0
  const { x, y } = placeOf(object)
  const [width, height] = [word('dpxsize'), word('dpysize')]
  const sides = { shpleft: x, shptop: y, shpright: x + width, shpbottom: y + height }
  for (const [side, place] of Object.entries(sides)) shape.control(side, place)

  /** Each part of a colour has a word that ends with its letter. */
  const color = (name: string) =>
    word(`${name}r`) | (word(`${name}g`) << 8) | (word(`${name}b`) << 16)
  const isRound = kind === 'dprect' && words.has('dproundr')
  const dash = [...dashes.keys()].find(name => words.has(name))
  const properties: Record<string, string | number> = {
    shapeType: isRound ? roundedRectangle : kinds.get(kind)!,
    fLine: words.has('dplinehollow') ? 0 : 1,
    lineColor: color('dplineco'),
    lineWidth: emuFromTwips(Math.max(1, word('dplinew'))),
    lineDashing: dashes.get(dash ?? '') ?? 0,
    lineStartArrowhead: isPointed(words, 'dpasta') ? 1 : 0,
    lineEndArrowhead: isPointed(words, 'dpaend') ? 1 : 0,
    fFilled: word('dpfillpat') > 0 ? 1 : 0,
    fillColor: color('dpfillbgc'),
    geoRight: width,
    geoBottom: height,
    ...outlineOf(object, width, height),
  }
  for (const [name, value] of Object.entries(properties)) shape.setProperty(name, String(value))
}

const isPointed = (words: ReadonlyMap<string, number>, end: string) =>
  words.has(`${end}hol`) || words.has(`${end}sol`)

const [openLines, closedLines, openCurve] = [0, 1, 2]

function outlineOf(
  { kind, words, points }: DrawingObject,
  width: number,
  height: number,
): Readonly<Record<string, string | number>> {
  if (kind === 'dpline') {
    const [x1 = 0, y1 = 0, x2 = 0, y2 = 0] = points
    return { fFlipH: x2 < x1 ? 1 : 0, fFlipV: y2 < y1 ? 1 : 0 }
  }
  if (kind === 'dparc') {
    // It runs counter-clockwise, to the left and up unless it is told to end elsewhere.
    const [startX, endX] = words.has('dparcflipx') ? [0, width] : [width, 0]
    const [startY, endY] = words.has('dparcflipy') ? [0, height] : [height, 0]
    const isFromSide = words.has('dparcflipx') === words.has('dparcflipy')
    const [cornerX, cornerY] = isFromSide ? [startX, endY] : [endX, startY]
    const between = (from: number, to: number) => Math.round(from + (to - from) * handle)
    const curve = [
      ...[startX, startY, between(startX, cornerX), between(startY, cornerY)],
      ...[between(endX, cornerX), between(endY, cornerY), endX, endY],
    ]
    return { pVerticies: listPoints(curve), shapePath: openCurve }
  }
  if (kind !== 'dppolyline') return {}
  const shapePath = words.has('dppolygon') ? closedLines : openLines
  return { pVerticies: listPoints(points), shapePath }
}

function listPoints(numbers: readonly number[]): string {
  const points = Array.from({ length: numbers.length >> 1 }, (_, index) => {
    return `(${numbers[index * 2]},${numbers[index * 2 + 1]})`
  })
  return `8;${points.length};${points.join(';')}`
}
