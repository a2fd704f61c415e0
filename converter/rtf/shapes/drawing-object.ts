import type { Point } from '#common/point.ts'
import { anchorOrigin, unwrapped } from '../../art/anchored-shape.ts'
import {
  type OlderDash,
  type OlderForm,
  type OlderObjectKind,
  olderShape,
} from '../../art/older-object.ts'
import type { Shape } from '../../art/shape.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { Destination } from '../destination.ts'
import type { WrittenShape } from './shape-reader.ts'

const kinds: ReadonlyMap<string, OlderObjectKind> = new Map([
  ['dpline', 'line'],
  ['dprect', 'rectangle'],
  ['dpellipse', 'ellipse'],
  ['dparc', 'arc'],
  ['dppolyline', 'outline'],
  ['dptxbx', 'text'],
  ['dpcallout', 'text'],
])

const dashes: ReadonlyMap<string, OlderDash> = new Map([
  ['dplinedash', 'dash'],
  ['dplinedot', 'dot'],
  ['dplinedado', 'dashDot'],
  ['dplinedadodo', 'dashDotDot'],
])

/** One object with what was said of it. */
interface DrawingObject {
  /** undefined for a group */
  readonly kind: OlderObjectKind | undefined
  /** The corner of the group around it. */
  readonly corner: Point
  /** the numbers behind the words that describe it */
  readonly words: Map<string, number>
  /** the corners of an outline, x and y by turns */
  readonly points: number[]
  text: readonly XmlElement[] | undefined
}

/** Reads the drawings of the oldest files: a row of objects, of which some stand in groups. */
export class DrawingObjectReader implements Destination {
  readonly #anchorWords = new Set<string>()
  readonly #objects: DrawingObject[] = []
  /** those that are open, the innermost last */
  readonly #groups: DrawingObject[] = []
  /** what the next words describe */
  #current: DrawingObject = newObject(undefined, { x: 0, y: 0 })
  /** how far in front the drawing lies */
  #order = 0

  control(word: string, value = 1): void {
    const { words, points } = this.#current
    const kind = kinds.get(word)
    if (kind) {
      this.#current = newObject(kind, this.#corner())
      this.#objects.push(this.#current)
    } else if (word === 'dpgroup') {
      this.#current = newObject(undefined, this.#corner())
      this.#groups.push(this.#current)
    } else if (word === 'dpendgroup') {
      this.#groups.pop()
      this.#current = newObject(undefined, this.#corner())
    } else if (word.startsWith('dob')) this.#anchorWords.add(word)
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
      const shape = shapeOf(object)
      const anchor = {
        box: shape.box!,
        originH: this.#origin('dobx'),
        originV: this.#origin('doby'),
        wrap: unwrapped,
        textSide: 0,
        isBehindText: false,
        order: this.#order + index,
      }
      return { shape, anchor, texts: new Map(object.text ? [[shape, object.text]] : []) }
    })
  }

  #origin(axis: 'dobx' | 'doby'): number {
    if (this.#anchorWords.has(`${axis}page`)) return anchorOrigin.page
    return this.#anchorWords.has(`${axis}margin`) ? anchorOrigin.margin : anchorOrigin.text
  }

  /** Where the members of the open group count from. Its own place stands before them, so it is known by then. */
  #corner(): Point {
    const group = this.#groups.at(-1)
    if (!group) return { x: 0, y: 0 }
    return placeOf(group)
  }
}

const newObject = (kind: OlderObjectKind | undefined, corner: Point): DrawingObject => ({
  kind,
  corner,
  words: new Map(),
  points: [],
  text: undefined,
})

function placeOf({ corner, words }: DrawingObject): Point {
  return { x: corner.x + (words.get('dpx') ?? 0), y: corner.y + (words.get('dpy') ?? 0) }
}

function shapeOf(object: DrawingObject): Shape {
  const { words } = object
  const word = (name: string) => words.get(name) ?? 0
  /** Each part of a colour has a word that ends with its letter. */
  const color = (name: string) =>
    word(`${name}r`) | (word(`${name}g`) << 8) | (word(`${name}b`) << 16)
  const dash = [...dashes.keys()].find(name => words.has(name))
  const { x, y } = placeOf(object)
  return olderShape({
    form: formOf(object),
    box: { left: x, top: y, width: word('dpxsize'), height: word('dpysize') },
    line: words.has('dplinehollow')
      ? undefined
      : {
          color: color('dplineco'),
          width: word('dplinew'),
          dash: dashes.get(dash ?? '') ?? 'none',
          startsPointed: isPointed(words, 'dpasta'),
          endsPointed: isPointed(words, 'dpaend'),
        },
    fillColor: word('dpfillpat') > 0 ? color('dpfillbgc') : undefined,
    margin: words.get('dptxbxmar'),
  })
}

function formOf({ kind = 'rectangle', words, points: numbers }: DrawingObject): OlderForm {
  if (kind === 'rectangle') return { kind: words.has('dproundr') ? 'roundRectangle' : kind }
  if (kind === 'arc') {
    return { kind, runsRight: words.has('dparcflipx'), runsDown: words.has('dparcflipy') }
  }
  if (kind !== 'line' && kind !== 'outline') return { kind }
  const points = Array.from({ length: numbers.length >> 1 }, (_, index) => {
    return { x: numbers[index * 2]!, y: numbers[index * 2 + 1]! }
  })
  return kind === 'line' ? { kind, points } : { kind, points, isClosed: words.has('dppolygon') }
}

const isPointed = (words: ReadonlyMap<string, number>, end: string) =>
  words.has(`${end}hol`) || words.has(`${end}sol`)
