import type { StyleValue } from './cell-style-setters.ts'

export type CellStyleRow<Value = StyleValue> = readonly [row: number, col: number, value: Value]

/** A row or a column with the value for it. Without one the line keeps its style. */
export type LineStyleRow = readonly [index: number, value: StyleValue | undefined]

export type CellStyleChange = readonly [row: number, col: number, old: unknown, now: unknown]

/** The change of a whole row or column. */
export type LineStyleChange = readonly [index: number, old: unknown, now: unknown]
