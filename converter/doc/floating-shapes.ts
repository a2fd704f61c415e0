import { anchoredShape, type StoredAnchor } from '../art/anchored-shape.ts'
import type { Media } from '../art/media.ts'
import { type ArtRecord, readRecord, readRecords, recordSize, recordType } from '../art/records.ts'
import { readShape, type Shape } from '../art/shape.ts'
import { readStoredPicture, type StoredPicture } from '../art/stored-picture.ts'
import { attempt } from '../attempt.ts'
import type { BinaryView } from '../container/binary-view.ts'
import type { ReadingBudget } from '../container/reading-budget.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import type { DocumentHead, TextRange } from './document-head.ts'
import { PlaceTable } from './place-table.ts'

/** Reads the text of a box, which stands apart from the text that the box is anchored in. */
export type BoxTextReader = (text: TextRange, part: string) => readonly XmlElement[]

/** The relationship id of the chart that a box holds as an object. */
export type BoxChartReader = (text: TextRange, part: string) => string | undefined

/** What stands at places of the page, held by characters of the text. */
export interface AnchoredShapes {
  /** `part` is the one that the character stands in. */
  takeAt(
    character: number,
    part: string,
    readText: BoxTextReader,
    findChart: BoxChartReader,
  ): XmlElement | undefined
}

interface PlacedShape {
  readonly shape: Shape
  /** Shapes with a higher one are drawn over it. */
  readonly order: number
}

/** Shapes that stand at a place of the page; a character of the text holds each of them. */
export class FloatingShapes implements AnchoredShapes {
  readonly #head: DocumentHead
  readonly #media: Media
  readonly #budget: ReadingBudget
  readonly #pictures: readonly ArtRecord[]
  readonly #shapes: Map<number, PlacedShape>
  /** by the shape's id */
  readonly #texts: ReadonlyMap<number, TextRange>
  /** by the character that holds it */
  readonly #anchors: ReadonlyMap<number, BinaryView>

  constructor(head: DocumentHead, media: Media, budget: ReadingBudget) {
    this.#head = head
    this.#media = media
    this.#budget = budget
    const { pictures, shapes } = readDrawings(head.table('drawings'), budget)
    this.#pictures = pictures
    this.#shapes = shapes
    this.#texts = new Map([
      ...readTexts(head.table('boxTexts'), head.stories.boxes),
      ...readTexts(head.table('headerBoxTexts'), head.stories.headerBoxes),
    ])
    this.#anchors = new Map([
      ...readAnchors(head.table('shapes'), head.stories.body),
      ...readAnchors(head.table('headerShapes'), head.stories.headers),
    ])
  }

  takeAt(
    character: number,
    part: string,
    readText: BoxTextReader,
    findChart: BoxChartReader,
  ): XmlElement | undefined {
    const anchor = this.#anchors.get(character)
    const placed = anchor && this.#shapes.get(anchor.u32(0))
    if (!placed) return undefined
    const { shape, order } = placed
    // Several characters may hold it, but it stands in one place.
    this.#shapes.delete(shape.id)
    return anchoredShape(shape, readPlace(anchor, order), {
      paint: {
        colors: [],
        pictureId: number =>
          this.#media.idOf(part, `shape ${number}`, () => this.#readPicture(number)),
        pictureOf: number => attempt('A picture', () => this.#readPicture(number)),
      },
      textOf: member => {
        const text = this.#texts.get(member.id)
        return text && readText(text, part)
      },
      chartId: member => {
        const text = this.#texts.get(member.id)
        return text && findChart(text, part)
      },
    })
  }

  #readPicture(number: number): StoredPicture | undefined {
    return readStoredPicture(this.#pictures[number - 1], this.#head.main, this.#budget)
  }
}

const behindTextBit = 0x4000

/** An anchor has the shape's id, the four edges of its place, and then bits that say how it stands there. */
function readPlace(anchor: BinaryView, order: number): StoredAnchor {
  const [left, top] = [anchor.i32(4), anchor.i32(8)]
  const [right, bottom] = [anchor.i32(12), anchor.i32(16)]
  const bits = anchor.u16(20)
  return {
    box: { left, top, width: right - left, height: bottom - top },
    originH: (bits >> 1) & 3,
    originV: (bits >> 3) & 3,
    wrap: (bits >> 5) & 15,
    textSide: (bits >> 9) & 15,
    isBehindText: (bits & behindTextBit) !== 0,
    order,
  }
}

/** XML elements that a shape becomes, roughly */
export const elementsOfShape = 10
/** bytes that are said of each text box, and where among them the id of its shape stands */
const [boxSize, idInBox] = [22, 14]
/** bytes that are said of each shape's place, see `readPlace` */
const anchorSize = 26

/** The pictures that all drawings share, then the drawings of the text and of the headers. */
function readDrawings(
  table: BinaryView,
  budget: ReadingBudget,
): { pictures: readonly ArtRecord[]; shapes: Map<number, PlacedShape> } {
  const shapes = new Map<number, PlacedShape>()
  const general = readRecord(table, 0)
  if (!general) return { pictures: [], shapes }
  const list = readRecords(general.content).find(({ type }) => type === recordType.pictures)
  // Before each drawing stands a byte that says whose it is.
  for (let at = recordSize(general) + 1; ; ) {
    const drawing = readRecord(table, at)
    if (!drawing) break
    at += recordSize(drawing) + 1
    const all = readRecords(drawing.content).find(({ type }) => type === recordType.group)
    for (const record of all ? readRecords(all.content) : []) {
      budget.addElements(elementsOfShape)
      const shape = readShape(record)
      if (shape) shapes.set(shape.id, { shape, order: shapes.size + 1 })
    }
  }
  return { pictures: list ? readRecords(list.content) : [], shapes }
}

function readTexts(table: BinaryView, { from }: TextRange): [number, TextRange][] {
  const places = new PlaceTable(table, boxSize)
  return Array.from({ length: places.count }, (_, index) => {
    const text = { from: from + places.place(index), to: from + places.place(index + 1) }
    return [places.record(index).u32(idInBox), text]
  })
}

function readAnchors(table: BinaryView, { from }: TextRange): [number, BinaryView][] {
  const places = new PlaceTable(table, anchorSize)
  return Array.from({ length: places.count }, (_, index) => {
    return [from + places.place(index), places.record(index)]
  })
}
