import { anchoredShape } from '../../art/anchored-shape.ts'
import { pageColorOf } from '../../art/page-color.ts'
import { linePicture } from '../../art/text-drawing.ts'
import type { ReadingBudget } from '../../container/reading-budget.ts'
import { emuFromTwips } from '../../drawing/units.ts'
import type { Group, GroupStart } from '../group.ts'
import { PictureReader, type StoredPicture } from '../picture.ts'
import type { SectionFormats } from '../sections/section-format.ts'
import { DrawingObjectReader } from './drawing-object.ts'
import { isOnLine, ShapeReader, type WrittenShape } from './shape-reader.ts'

/**
 * What a shape takes from the reading budget, in elements: to draw it takes as long as to read so many. The readers of binary
 * files (`elementsOfShape`) count less, only the elements that a shape becomes.
 */
const costOfShape = 200

/** Reads the pictures and shapes of all texts, and puts them among the letters where they are described. */
export class Drawings {
  /** What begins with a group, by the word that says so. */
  readonly starts: ReadonlyMap<string, GroupStart> = new Map<string, GroupStart>([
    ['pict', group => this.#startPicture(group)],
    ['shpinst', group => this.#startShape(group)],
    ['background', group => this.#startBackground(group)],
    ['do', group => this.#startObjects(group)],
  ])
  /** six hex digits */
  pageColor: string | undefined

  readonly #addPicture: (picture: StoredPicture) => string
  readonly #budget: ReadingBudget
  readonly #pages: Pick<SectionFormats, 'paperWidth'>
  /** Shapes know them by their place in this list, from 1 on. */
  readonly #pictures: { readonly id: string; readonly picture: StoredPicture }[] = []

  /** `addPicture` gives the id by which texts refer to it. */
  constructor(
    addPicture: (picture: StoredPicture) => string,
    budget: ReadingBudget,
    pages: Pick<SectionFormats, 'paperWidth'>,
  ) {
    this.#addPicture = addPicture
    this.#budget = budget
    this.#pages = pages
  }

  #startPicture(group: Group): void {
    const { story, characters, shape } = group
    const reader = new PictureReader(picture => {
      const id = this.#addPicture(picture)
      this.#pictures.push({ id, picture })
      if (shape instanceof ShapeReader) shape.addPicture(this.#pictures.length)
      else {
        const size = {
          width: emuFromTwips(picture.width),
          height: emuFromTwips(picture.height),
        }
        story.runs.addElement(linePicture(id, size, picture.crop), characters)
      }
    })
    group.destination = reader
    group.onEnd = () => reader.end()
  }

  /** A shape in a group belongs to it. */
  #startShape(group: Group): void {
    const { shape: around } = group
    const shape = new ShapeReader()
    group.destination = group.shape = shape
    group.onEnd = () => {
      this.#budget.addElements(costOfShape)
      const written = group.field?.isForShape
        ? shape.finishInField(this.#pages.paperWidth)
        : shape.finish()
      if (around instanceof ShapeReader) around.addMember(written)
      else this.#addShape(written, group)
    }
  }

  /** Holds a shape that lies behind all pages. */
  #startBackground(group: Group): void {
    const reader = new ShapeReader()
    group.destination = group.shape = reader
    group.onEnd = () => {
      const [shape] = reader.finish().shape.members
      this.pageColor = shape && pageColorOf(shape)
    }
  }

  #startObjects(group: Group): void {
    const objects = new DrawingObjectReader()
    group.destination = group.shape = objects
    group.onEnd = () => {
      const all = objects.finish()
      this.#budget.addElements(all.length * costOfShape)
      for (const written of all) this.#addShape(written, group)
    }
  }

  #addShape({ shape, anchor, texts }: WrittenShape, { story, characters, field }: Group): void {
    const isInLine = anchor.isInLine || (field?.isForShape && isOnLine(anchor.box))
    const place = { ...anchor, isInLine }
    const drawing = anchoredShape(shape, place, {
      paint: {
        colors: [],
        pictureId: number => this.#pictures[number - 1]?.id,
        pictureOf: number => this.#pictures[number - 1]?.picture,
      },
      textOf: member => texts.get(member),
    })
    if (drawing) story.runs.addElement(drawing, characters)
  }
}
