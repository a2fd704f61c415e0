import { findRecord, readRecord, readRecords, recordType } from '../art/records.ts'
import { readShape } from '../art/shape.ts'
import { filledFlag, option } from '../art/shape-options.ts'
import { readStoredColor } from '../art/stored-color.ts'
import type { BinaryView } from '../container/binary-view.ts'

/**
 * That of the shape behind the text in the table of drawings, in six hex digits. Undefined for white pages, and for
 * those with a picture or several colours.
 */
export function readPageColor(drawings: BinaryView): string | undefined {
  const general = readRecord(drawings, 0)
  // Before the drawing of the text stands a byte that says so.
  const drawing = general && readRecord(drawings, 8 + general.content.length + 1)
  const record = drawing && findRecord(readRecords(drawing.content), recordType.shape)
  const options = record && readShape(record)?.options
  const color = options?.number(option.fillColor)
  if (color === undefined || (options!.number(option.fillType) ?? 0) !== 0) return undefined
  if (options!.flag(option.fillFlags, filledFlag) === false) return undefined
  const hex = readStoredColor(color, options!, [])
  return hex === 'ffffff' ? undefined : hex
}
