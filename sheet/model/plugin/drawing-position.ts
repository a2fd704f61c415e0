import type { Size } from '#common/size.ts'

/** How a drawing holds on to the sheet. */
export const DrawingAnchorType = {
  /** to its corner: nothing moves it */
  Absolute: 0,
  /** to its first cell, keeping its size */
  OneAnchor: 1,
  /** to its first and its last cell */
  TwoAnchor: 2,
} as const

/** A place inside a cell; the offsets are px from the cell's top left corner. */
export interface CellAnchor {
  row: number
  col: number
  rowOffset: number
  colOffset: number
}

/** px at zoom 1, from the top left corner of the first cell */
export interface AbsolutePosition extends Size {
  type: typeof DrawingAnchorType.Absolute
  top: number
  left: number
}

export interface OneAnchorPosition extends Size {
  type: typeof DrawingAnchorType.OneAnchor
  from: CellAnchor
}

export interface TwoAnchorPosition {
  type: typeof DrawingAnchorType.TwoAnchor
  from: CellAnchor
  to: CellAnchor
}

export type DrawingPosition = AbsolutePosition | OneAnchorPosition | TwoAnchorPosition

/** A position as it comes from files and commands, in which anything may be missing. */
export type RawPosition = {
  readonly [Name in 'type' | 'top' | 'left' | 'width' | 'height' | 'from' | 'to']?: unknown
}

/** Whether the position says its type, on which its other members depend. */
export function isDrawingPosition(value: { readonly type?: unknown }): value is DrawingPosition {
  return value.type !== undefined && value.type !== null
}

export function isAbsolute(position: DrawingPosition): position is AbsolutePosition {
  return position.type === DrawingAnchorType.Absolute
}

export function isOneAnchor(position: DrawingPosition): position is OneAnchorPosition {
  return position.type === DrawingAnchorType.OneAnchor
}

export function isTwoAnchor(position: DrawingPosition): position is TwoAnchorPosition {
  return position.type === DrawingAnchorType.TwoAnchor
}

/** Whole numbers and no other members than the type asks for. */
export function normalizeDrawingPosition(position: RawPosition): DrawingPosition {
  const { type = DrawingAnchorType.Absolute, from, to } = position
  const size = { width: toWhole(position.width), height: toWhole(position.height) }
  switch (type) {
    case DrawingAnchorType.Absolute:
      return { type, top: toWhole(position.top), left: toWhole(position.left), ...size }
    case DrawingAnchorType.OneAnchor:
      return { type, from: toAnchor(from), ...size }
    default:
      return { type: DrawingAnchorType.TwoAnchor, from: toAnchor(from), to: toAnchor(to) }
  }
}

function toAnchor(value: unknown): CellAnchor {
  const { row, col, rowOffset, colOffset } = (value ?? {}) as {
    readonly [Name in keyof CellAnchor]?: unknown
  }
  return {
    row: toWhole(row),
    col: toWhole(col),
    rowOffset: toWhole(rowOffset),
    colOffset: toWhole(colOffset),
  }
}

function toWhole(value: unknown): number {
  return typeof value === 'number' && Number.isFinite(value) ? Math.round(value) : 0
}
