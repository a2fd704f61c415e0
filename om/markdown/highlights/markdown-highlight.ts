/*
 * Picks out the host's highlight records that a Markdown text can show, and tells the two ways of
 * counting apart. Only the types of the fields are checked, not that the offsets are in order or
 * within the text.
 */
import type { HighlightRecord } from '#om/shell/stores/highlight.ts'

/** Offsets in bytes of the text's UTF-8 form, whatever the file itself is written in. */
export type ByteOffsetHighlight = {
  readonly start_byte_offset: number
  readonly end_byte_offset: number
}

export type TextOffsetHighlight = {
  readonly start: number
  readonly end: number
  /** UTF-16 code units unless given */
  readonly offsetType?: 'utf16_code_unit' | 'utf8_byte'
}

export type MarkdownHighlight = ByteOffsetHighlight | TextOffsetHighlight

export function isMarkdownHighlight(record: HighlightRecord): record is MarkdownHighlight {
  return isByteOffsetHighlight(record) || isTextOffsetHighlight(record)
}

export function isByteOffsetHighlight(record: HighlightRecord): record is ByteOffsetHighlight {
  const { start_byte_offset: start, end_byte_offset: end } = record
  return typeof start === 'number' && typeof end === 'number'
}

/**
 * A record with an unknown `offsetType` is refused as a whole, since its numbers could not be
 * counted. One without the field passes as code units.
 */
export function isTextOffsetHighlight(record: HighlightRecord): record is TextOffsetHighlight {
  const { start, end, offsetType = 'utf16_code_unit' } = record
  const isKnownType = offsetType === 'utf16_code_unit' || offsetType === 'utf8_byte'
  return typeof start === 'number' && typeof end === 'number' && isKnownType
}
