import { findRecord, readRecords, recordType } from '../../art/records.ts'
import { readShape, type Shape } from '../../art/shape.ts'
import { BinaryView } from '../../container/binary-view.ts'
import { joinBytes } from '../../container/join-bytes.ts'
import type { RecordReader } from '../record-reader.ts'
import { type ObjectText, readObjectText } from './object-text.ts'
import { readSheetObject, type SheetObject } from './sheet-object.ts'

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

  readObject(record: RecordReader): void {
    // What follows a damaged object isn't that of the one before.
    this.#last = undefined
    this.#last = readSheetObject(record)
    this.#objects.set(this.#size, this.#last)
    this.#readMore(record)
  }

  /** The one that the next text or chart belongs to; undefined where it is damaged. */
  get lastObject(): SheetObject | undefined {
    return this.#last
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

  objectOf({ role }: Shape): SheetObject | undefined {
    return role && this.#objects.get(endOf(role))
  }

  textOf({ text }: Shape): ObjectText | undefined {
    return text && this.#texts.get(endOf(text))
  }

  /** Where the chart of a shape begins in the workbook, if it is one. */
  chartOf(shape: Shape): number | undefined {
    const object = this.objectOf(shape)
    return object && this.#charts.get(object)
  }

  listShapes(): readonly Shape[] {
    const drawing = findRecord(
      readRecords(new BinaryView(joinBytes(this.#pieces))),
      recordType.drawing,
    )
    const group = drawing && findRecord(readRecords(drawing.content), recordType.group)
    return (group && readShape(group)?.members) ?? []
  }
}

/** The place in the stream where a record ends. */
const endOf = ({ bytes }: BinaryView) => bytes.byteOffset + bytes.length
