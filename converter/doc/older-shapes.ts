import { anchoredShape, unwrapped } from '../art/anchored-shape.ts'
import { olderShape } from '../art/older-object.ts'
import type { Shape } from '../art/shape.ts'
import { ShapeOptions } from '../art/shape-options.ts'
import type { ReadingBudget } from '../container/reading-budget.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import type { DocumentHead, StoryName, TableName, TextRange } from './document-head.ts'
import type { AnchoredShapes, BoxTextReader } from './floating-shapes.ts'
import { readObjects } from './older-objects.ts'
import { PlaceTable } from './place-table.ts'

/** A drawing: one object, or a group of them. */
interface StoredDrawing {
  /** where the file has it */
  readonly place: number
  /** the texts in its objects, of which each has a number */
  readonly texts: readonly TextRange[]
}

/** The shapes of files before 1997: lines, boxes and outlines, which lie over the text. */
export class OlderShapes implements AnchoredShapes {
  readonly #head: DocumentHead
  readonly #budget: ReadingBudget
  /** by the character that holds it */
  readonly #drawings: ReadonlyMap<number, StoredDrawing>

  constructor(head: DocumentHead, budget: ReadingBudget) {
    this.#head = head
    this.#budget = budget
    this.#drawings = new Map([
      ...readDrawings(head, ['olderShapes', 'body'], ['boxTexts', 'boxes']),
      ...readDrawings(head, ['olderHeaderShapes', 'headers'], ['headerBoxTexts', 'headerBoxes']),
    ])
  }

  takeAt(character: number, part: string, readText: BoxTextReader): XmlElement | undefined {
    const drawing = this.#drawings.get(character)
    if (!drawing) return undefined
    const { main } = this.#head
    const view = main.part(drawing.place, main.u16(drawing.place + drawingPlaces.size))
    const objects = readObjects(view.from(drawingHeadSize), this.#budget)
    const members = objects.map(olderShape)
    const withText = members.filter((_, index) => objects[index]!.form.kind === 'text')
    const shape = groupOf(members)
    if (!shape?.box) return undefined
    const anchor = {
      box: shape.box,
      originH: view.u8(drawingPlaces.originH),
      originV: view.u8(drawingPlaces.originV),
      wrap: unwrapped,
      textSide: 0,
      isBehindText: false,
      order: view.u16(drawingPlaces.order),
    }
    return anchoredShape(shape, anchor, {
      paint: { colors: [], pictureId: () => undefined, pictureOf: () => undefined },
      textOf: member => {
        const text = drawing.texts[withText.indexOf(member)]
        return text && readText(text, part)
      },
    })
  }
}

/** Where a drawing has what it says, before its objects */
const drawingPlaces = { size: 2, originH: 4, originV: 5, order: 6 } as const
const drawingHeadSize = 10

/** bytes that are said of each drawing: its place, and how many texts it has */
const drawingSize = 6

/** The texts of all drawings follow each other. */
function readDrawings(
  head: DocumentHead,
  [shapeTable, story]: readonly [TableName, StoryName],
  [textTable, textStory]: readonly [TableName, StoryName],
): [number, StoredDrawing][] {
  const places = new PlaceTable(head.table(shapeTable), drawingSize)
  const ends = new PlaceTable(head.table(textTable), 0)
  const { from } = head.stories[textStory]
  let next = 0
  return Array.from({ length: places.count }, (_, index) => {
    const record = places.record(index)
    const texts: TextRange[] = []
    for (let left = record.u16(4); left > 0 && next < ends.count; left--, next++) {
      texts.push({ from: from + ends.place(next), to: from + ends.place(next + 1) })
    }
    return [head.stories[story].from + places.place(index), { place: record.u32(0), texts }]
  })
}

/** Several objects become a group, in which each keeps its place. */
function groupOf(members: readonly Shape[]): Shape | undefined {
  if (members.length < 2) return members[0]
  const boxes = members.map(({ box }) => box!)
  const left = Math.min(...boxes.map(box => box.left))
  const top = Math.min(...boxes.map(box => box.top))
  const width = Math.max(...boxes.map(box => box.left + box.width)) - left
  const height = Math.max(...boxes.map(box => box.top + box.height)) - top
  const box = { left, top, width, height }
  const options = new ShapeOptions(new Map(), new Map())
  const look = { id: 0, preset: 0, flipH: false, flipV: false, options, isBackground: false }
  return { ...look, members, space: box, box }
}
