import type { Media } from '../../art/media.ts'
import { findRecord, readRecords, recordType } from '../../art/records.ts'
import { readShape, type Shape } from '../../art/shape.ts'
import { readStoredPicture } from '../../art/stored-picture.ts'
import { attempt } from '../../attempt.ts'
import { BinaryView, nothing } from '../../container/binary-view.ts'
import type { BuiltPackage } from '../../container/built-package.ts'
import { joinBytes } from '../../container/join-bytes.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { listColors } from '../colors.ts'
import type { RecordReader } from '../record-reader.ts'
import type { WorkbookGlobals } from '../workbook-globals.ts'
import { anchorElement, boxOfAnchor, readAnchor } from './anchor.ts'
import type { CellGrid } from './cell-grid.ts'
import { chartFrame } from './chart-frame.ts'
import { type ObjectText, textElement } from './object-text.ts'
import { type ShapeSource, shapeElement } from './shape-element.ts'

/** Kinds of objects that aren't drawn: their cells show them, or they only wait for a click. */
const undrawn: ReadonlySet<number> = new Set([16, 17, 18, 20, 25])
/** More of them can't be told apart on a sheet. */
const mostDrawings = 5000

interface SheetObject {
  readonly kind: number
  /** where its chart begins in the workbook */
  chart?: number
}

interface DrawingTarget {
  readonly file: BuiltPackage
  readonly sheetPart: string
  readonly media: Media
  /** Adds the part of a chart that begins there. */
  addChart(start: number): string | undefined
}

/**
 * What lies over the cells of a sheet. The file tells it in one stretch, which pauses behind a shape to say
 * what the program knows of it: its kind, its text, its chart.
 */
export class SheetDrawing {
  readonly #pieces: Uint8Array[] = []
  #size = 0
  /** by the pause in which they come */
  readonly #objects = new Map<number, SheetObject>()
  readonly #texts = new Map<number, ObjectText>()
  #last: SheetObject | undefined

  addPiece(record: RecordReader): void {
    const piece = record.rest()
    this.#pieces.push(piece)
    this.#size += piece.length
  }

  addObject(kind: number): void {
    this.#last = { kind }
    this.#objects.set(this.#size, this.#last)
  }

  addText(text: ObjectText): void {
    this.#texts.set(this.#size, text)
  }

  /** Of the last object. */
  addChart(start: number): void {
    if (this.#last) this.#last.chart ??= start
  }

  write(globals: WorkbookGlobals, grid: CellGrid, target: DrawingTarget): void {
    const { file, sheetPart } = target
    const part = sheetPart.replace('worksheets/sheet', 'drawings/drawing')
    const source = this.#makeSource(globals, target, part)
    const anchors = this.#listShapes()
      .slice(0, mostDrawings)
      .flatMap(shape => attempt('A drawing', () => writeAnchored(shape, grid, source)) ?? [])
    if (anchors.length === 0) return
    file.add(part, makeElement('xdr:wsDr', {}, anchors))
    file.relate(sheetPart, { type: 'drawing', target: part, external: false })
  }

  #listShapes(): readonly Shape[] {
    const drawing = findRecord(
      readRecords(new BinaryView(joinBytes(this.#pieces))),
      recordType.drawing,
    )
    const group = drawing && findRecord(readRecords(drawing.content), recordType.group)
    return (group && readShape(group)?.members) ?? []
  }

  #makeSource(globals: WorkbookGlobals, target: DrawingTarget, part: string): ShapeSource {
    const { file, media } = target
    const { budget } = file
    const read = (number: number) =>
      readStoredPicture(globals.pictures[number - 1], nothing, budget)
    const objectOf = ({ role }: Shape) => role && this.#objects.get(endOf(role))
    return {
      budget,
      paint: {
        colors: listColors(globals),
        pictureId: number => media.idOf(part, String(number), () => read(number)),
        pictureOf: number => attempt('A picture', () => read(number)),
      },
      isNoDrawing: shape => undrawn.has(objectOf(shape)?.kind ?? 0),
      chartOf(shape) {
        const start = objectOf(shape)?.chart
        const chart = start === undefined ? undefined : target.addChart(start)
        if (!chart) return undefined
        const id = file.relate(part, { type: 'chart', target: chart, external: false })
        return chartFrame(id)
      },
      textOf: ({ text }) => {
        const words = text && this.#texts.get(endOf(text))
        return words && textElement(words, globals)
      },
    }
  }
}

/** Where a record of the drawing ends in it. */
const endOf = ({ bytes }: BinaryView) => bytes.byteOffset + bytes.length

function writeAnchored(shape: Shape, grid: CellGrid, source: ShapeSource): XmlElement | undefined {
  if (!shape.place) return undefined
  const anchor = readAnchor(shape.place, grid)
  const element = shapeElement(shape, boxOfAnchor(anchor, grid), source)
  return element && anchorElement(anchor, element)
}
