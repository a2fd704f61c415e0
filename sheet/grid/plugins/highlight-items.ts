/** What a host asks to mark, as it comes: any member may be missing or wrong. */
export type RawHighlight = Readonly<Record<string, unknown>>

/** Marks a cell, whether or not it has a note. */
export interface CellHighlight {
  readonly type: 'sheet_note'
  readonly sheetId: string
  readonly row: number
  readonly col: number
}

export interface DrawingHighlight {
  readonly type: 'sheet_drawing'
  readonly sheetId: string
  readonly drawingId: string
}

export type HighlightItem =
  | CellHighlight
  | DrawingHighlight
  | { readonly type: 'comment'; readonly commentId: string }
  | { readonly type: 'sheet'; readonly sheetId: string }
  /** Marks nothing; the sheet is shown all the same. */
  | { readonly type: 'unknown'; readonly sheetId: string }

/** Null for what names no place. */
export function readHighlight(raw: RawHighlight): HighlightItem | null {
  const { type, commentId, sheetId, drawingId, row, col } = raw
  if (type === 'comment') return isText(commentId) ? { type, commentId } : null
  if (!isText(sheetId)) return null
  if (type === 'sheet') return { type, sheetId }
  if (type === 'sheet_note' && isIndex(row) && isIndex(col)) return { type, sheetId, row, col }
  if (type === 'sheet_drawing' && isText(drawingId)) return { type, sheetId, drawingId }
  return { type: 'unknown', sheetId }
}

function isText(value: unknown): value is string {
  return typeof value === 'string'
}

function isIndex(value: unknown): value is number {
  return Number.isInteger(value) && Number(value) >= 0
}
