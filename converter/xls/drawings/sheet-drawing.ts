import type { Media } from '../../art/media.ts'
import { option } from '../../art/option-numbers.ts'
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
import { controlElement, isControl, storedControlElement } from './control-element.ts'
import { type ObjectText, readObjectText, textElement } from './object-text.ts'
import { isHidden, type ShapeSource, shapeElement } from './shape-element.ts'
import { shapeOverChart } from './shape-over-chart.ts'
import { objectKind, readSheetObject, type SheetObject } from './sheet-object.ts'
import { readStoredControl, type StoredControl } from './stored-control.ts'

/** Objects that aren't drawn as shapes, not even in groups: cells show what they say, or they only wait for a click. */
const undrawn: ReadonlySet<number> = new Set([
  objectKind.spinButtons,
  objectKind.scrollBar,
  objectKind.list,
  objectKind.dropDownList,
  objectKind.note,
])

/** bytes of an entry without a picture in the list of pictures */
const emptyPicture = 36

interface DrawingTarget {
  readonly file: BuiltPackage
  readonly media: Media
  /** Adds the part of a chart that begins there. */
  addChart(start: number): string | undefined
}

/**
 * What lies over the cells of a sheet. Its shapes are stored in one stream, cut into several records. Behind a shape,
 * records of other kinds come in between, and tell what the program knows of it: its kind, its text, its chart.
 */
export class SheetDrawing {
  readonly #pieces: Uint8Array[] = []
  /** bytes of all pieces so far */
  #size = 0
  /**
   * Objects and texts by how many bytes of the stream come before them. A shape has a mark for each of them in the
   * stream (`role` and `text` of `Shape`), which ends right there.
   */
  readonly #objects = new Map<number, SheetObject>()
  readonly #texts = new Map<number, ObjectText>()
  /** by their objects: where each begins in the workbook */
  readonly #charts = new Map<SheetObject, number>()
  #last: SheetObject | undefined

  readPiece(record: RecordReader): void {
    const piece = record.rest()
    this.#pieces.push(piece)
    this.#size += piece.length
  }

  readObject(record: RecordReader): SheetObject {
    const object = readSheetObject(record)
    this.#last = object
    this.#objects.set(this.#size, object)
    this.#readMore(record)
    return object
  }

  readText(record: RecordReader): ObjectText | undefined {
    const text = readObjectText(record)
    if (text) this.#texts.set(this.#size, text)
    this.#readMore(record)
    return text
  }

  /** A piece of the stream may stand in the same record, behind the object or its text. */
  #readMore(record: RecordReader): void {
    record.skip(record.leftInPart)
    this.readPiece(record)
  }

  /** Adds the chart of the last object. */
  addChart(start: number): void {
    if (this.#last && !this.#charts.has(this.#last)) this.#charts.set(this.#last, start)
  }

  write(globals: WorkbookGlobals, grid: CellGrid, target: DrawingTarget, sheetPart: string): void {
    const part = sheetPart.replace('worksheets/sheet', 'drawings/drawing')
    const source = this.#makeSource(globals, target, part)
    const shapes = this.#listShapes()
    const anchors = shapes.flatMap(shape => {
      return attempt('A drawing', () => writeAnchored(shape, grid, source)) ?? []
    })
    addPart(target.file, sheetPart, { part, type: 'drawing', name: 'xdr:wsDr', content: anchors })
    const controls = shapes.flatMap(shape => {
      return attempt('A control', () => this.#writeControl(shape, grid, globals)) ?? []
    })
    const older = part.replace('/drawing', '/vmlDrawing')
    addPart(target.file, sheetPart, {
      part: older,
      type: 'vmlDrawing',
      name: 'xml',
      content: controls,
    })
  }

  /** Makes what lies over a chart, for the drawing's own `part`. */
  writeOverChart(globals: WorkbookGlobals, target: DrawingTarget, part: string): XmlElement[] {
    const source = this.#makeSource(globals, target, part)
    const shapes = this.#listShapes()
    return shapes.flatMap(shape => {
      return attempt('A drawing', () => shapeOverChart(shape, source)) ?? []
    })
  }

  #writeControl(shape: Shape, grid: CellGrid, globals: WorkbookGlobals): XmlElement | undefined {
    const object = this.#objectOf(shape)
    if (!shape.place || !object || isHidden(shape)) return undefined
    const anchor = readAnchor(shape.place, grid)
    const stored = this.#storedControlOf(shape, globals)
    if (stored) return storedControlElement(stored, anchor)
    return isControl(object)
      ? controlElement(object, anchor, this.#textOf(shape), globals)
      : undefined
  }

  /** Undefined for a control with a picture, which is shown instead. */
  #storedControlOf(shape: Shape, globals: WorkbookGlobals): StoredControl | undefined {
    const { controls, pictures } = globals
    const place = this.#objectOf(shape)?.stored
    if (!place || !controls || !shape.place) return undefined
    const picture = pictures[(shape.options.number(option.picture) ?? 0) - 1]
    if (picture && picture.content.length > emptyPicture) return undefined
    return attempt('A control', () => readStoredControl(controls, place))
  }

  #objectOf({ role }: Shape): SheetObject | undefined {
    return role && this.#objects.get(endOf(role))
  }

  #textOf({ text }: Shape): ObjectText | undefined {
    return text && this.#texts.get(endOf(text))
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
    return {
      budget,
      paint: {
        colors: listColors(globals),
        pictureId: number => media.idOf(part, String(number), () => read(number)),
        pictureOf: number => attempt('A picture', () => read(number)),
      },
      isNoDrawing: shape => {
        const object = this.#objectOf(shape)
        if (!object) return false
        // Other controls are written apart, but not those in a group: these are drawn as shapes with their texts.
        if (undrawn.has(object.kind) || this.#storedControlOf(shape, globals)) return true
        return isControl(object) && shape.place !== undefined
      },
      chartOf: (shape, box) => {
        const object = this.#objectOf(shape)
        const start = object && this.#charts.get(object)
        const chart = start === undefined ? undefined : target.addChart(start)
        if (!chart) return undefined
        const id = file.relate(part, { type: 'chart', target: chart, external: false })
        return chartFrame(id, box)
      },
      textOf: shape => {
        const words = this.#textOf(shape)
        return words && textElement(words, globals)
      },
    }
  }
}

/** The place in the stream where a record ends. */
const endOf = ({ bytes }: BinaryView) => bytes.byteOffset + bytes.length

function writeAnchored(shape: Shape, grid: CellGrid, source: ShapeSource): XmlElement | undefined {
  if (!shape.place) return undefined
  const anchor = readAnchor(shape.place, grid)
  const element = shapeElement(shape, boxOfAnchor(anchor, grid), source)
  return element && anchorElement(anchor, element)
}

interface DrawingPart {
  readonly part: string
  /** of its relation to the sheet */
  readonly type: string
  readonly name: string
  readonly content: readonly XmlElement[]
}

function addPart(
  file: BuiltPackage,
  sheetPart: string,
  { part, type, name, content }: DrawingPart,
): void {
  if (content.length === 0) return
  file.add(part, makeElement(name, {}, [...content]))
  file.relate(sheetPart, { type, target: part, external: false })
}
