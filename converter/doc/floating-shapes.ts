import type { Media } from '../art/media.ts'
import { type ArtRecord, readRecord, readRecords, recordType } from '../art/records.ts'
import { readShape, type Shape } from '../art/shape.ts'
import { option } from '../art/shape-options.ts'
import { uprightBox } from '../art/shape-place.ts'
import { readStoredPicture } from '../art/stored-picture.ts'
import type { BinaryView } from '../container/binary-view.ts'
import type { ReadingBudget } from '../container/reading-budget.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import type { DocumentHead, TextRange } from './document-head.ts'
import { PlaceTable } from './place-table.ts'
import { type PlaceStyle, shapeElement } from './shape-element.ts'

/** Reads the text of a box, which stands apart from the text that the box is anchored in. */
export type BoxTextReader = (text: TextRange, part: string) => readonly XmlElement[]

interface PlacedShape {
  readonly shape: Shape
  /** Those with higher ones are drawn over it. */
  readonly order: number
}

/** Shapes that stand at a place of the page; a character of the text holds each of them. */
export class FloatingShapes {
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

  /** `part` is the one that the character stands in. */
  elementAt(character: number, part: string, readText: BoxTextReader): XmlElement | undefined {
    const anchor = this.#anchors.get(character)
    const placed = anchor && this.#shapes.get(anchor.u32(0))
    if (!placed || placed.shape.options.flag(option.shapeFlags, hiddenFlag)) return undefined
    const { shape } = placed
    // Each stands at one place only, however many characters name it.
    this.#shapes.delete(shape.id)
    const bits = anchor.u16(20)
    const wrap = makeElement('w10:wrap', { type: wraps[(bits >> 5) & 15] ?? 'none' })
    const element = shapeElement(
      shape,
      placeOf(anchor, placed),
      {
        pictureId: number => this.#pictureId(number, part),
        textOf: member => {
          const text = this.#texts.get(member.id)
          return text && readText(text, part)
        },
      },
      [wrap],
    )
    return makeElement('w:pict', {}, [element])
  }

  #pictureId(number: number, part: string): string | undefined {
    const record = this.#pictures[number - 1]
    return this.#media.idOf(part, `shape ${number}`, () =>
      readStoredPicture(record, this.#head.main, this.#budget),
    )
  }
}

const hiddenFlag = 0x02
const behindFlag = 0x20
const behindTextBit = 0x4000
/** More than the shapes of any document */
const behindText = 1_000_000

const wraps = ['square', 'topAndBottom', 'square', 'none', 'tight', 'through']
const horizontalOrigins = ['margin', 'page', 'text', 'char']
const verticalOrigins = ['margin', 'page', 'text', 'line']
const horizontalAligns = ['absolute', 'left', 'center', 'right', 'inside', 'outside']
const verticalAligns = ['absolute', 'top', 'center', 'bottom', 'inside', 'outside']

/** The anchor says where the shape stood when the file was saved; the shape itself may know better why. */
function placeOf(anchor: BinaryView, { shape, order }: PlacedShape): PlaceStyle {
  const { options } = shape
  const [left, top] = [anchor.i32(4), anchor.i32(8)]
  const saved = { left, top, width: anchor.i32(12) - left, height: anchor.i32(16) - top }
  const box = uprightBox(saved, shape)
  const bits = anchor.u16(20)
  const isBehind = options.flag(option.shapeFlags, behindFlag) ?? (bits & behindTextBit) !== 0
  const name = (names: readonly string[], id: number, usual: number) =>
    names[options.number(id) ?? usual] ?? names[0]
  return [
    'position:absolute',
    `margin-left:${box.left / 20}pt`,
    `margin-top:${box.top / 20}pt`,
    `width:${box.width / 20}pt`,
    `height:${box.height / 20}pt`,
    `z-index:${isBehind ? order - behindText : order}`,
    `mso-position-horizontal:${name(horizontalAligns, option.alignH, 0)}`,
    `mso-position-horizontal-relative:${name(horizontalOrigins, option.originH, (bits >> 1) & 3)}`,
    `mso-position-vertical:${name(verticalAligns, option.alignV, 0)}`,
    `mso-position-vertical-relative:${name(verticalOrigins, option.originV, (bits >> 3) & 3)}`,
  ]
}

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
  for (let at = 8 + general.content.length + 1; ; ) {
    const drawing = readRecord(table, at)
    if (!drawing) break
    at += 8 + drawing.content.length + 1
    const all = readRecords(drawing.content).find(({ type }) => type === recordType.group)
    for (const record of all ? readRecords(all.content) : []) {
      budget.addElements(10)
      const shape = readShape(record)
      if (shape) shapes.set(shape.id, { shape, order: shapes.size + 1 })
    }
  }
  return { pictures: list ? readRecords(list.content) : [], shapes }
}

function readTexts(table: BinaryView, { from }: TextRange): [number, TextRange][] {
  const places = new PlaceTable(table, 22)
  return Array.from({ length: places.count }, (_, index) => {
    const text = { from: from + places.place(index), to: from + places.place(index + 1) }
    return [places.record(index).u32(14), text]
  })
}

function readAnchors(table: BinaryView, { from }: TextRange): [number, BinaryView][] {
  const places = new PlaceTable(table, 26)
  return Array.from({ length: places.count }, (_, index) => {
    return [from + places.place(index), places.record(index)]
  })
}
