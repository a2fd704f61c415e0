import { pageColorOf } from '../art/page-color.ts'
import { findRecord, readRecord, readRecords, recordSize, recordType } from '../art/records.ts'
import { readShape } from '../art/shape.ts'
import type { BinaryView } from '../container/binary-view.ts'

/** That of the shape behind the text in the table of drawings. */
export function readPageColor(drawings: BinaryView): string | undefined {
  const general = readRecord(drawings, 0)
  // Before the drawing of the text stands a byte that says so.
  const drawing = general && readRecord(drawings, recordSize(general) + 1)
  const record = drawing && findRecord(readRecords(drawing.content), recordType.shape)
  const shape = record && readShape(record)
  return shape && pageColorOf(shape)
}
