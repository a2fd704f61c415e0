import { own } from '#common/own.ts'
import type { AlignmentValues, FontValues } from './part-records.ts'

/** New names by old ones. */
export type KeyMap = Readonly<Record<string, string>>

/** A row of any list of changes, as it was received: what stands in it depends on the list. */
export type ReceivedRow = unknown[]

type PlainRecord = Readonly<Record<string, unknown>>

/** What snapshots and commands call the attributes of a font. */
export const fontKeys = {
  name: 'n',
  size: 'sz',
  bold: 'b',
  italic: 'i',
  strike: 's',
  underline: 'u',
  color: 'c',
  rise: 'r',
} as const satisfies Record<keyof FontValues, string>

export const fontKeysByShort: KeyMap = invert(fontKeys)

export const alignmentKeys = {
  halign: 'h',
  valign: 'v',
  wrap: 'w',
  readingOrder: 'r',
  indent: 'i',
  rotation: 't',
  shrinks: 's',
  repeats: 'f',
} as const satisfies Record<keyof AlignmentValues, string>

export const alignmentKeysByShort: KeyMap = invert(alignmentKeys)

/** Makes sides with names of a list of four, and leaves those that have names. */
export const borderSides = {
  0: 'top',
  1: 'right',
  2: 'bottom',
  3: 'left',
  top: 'top',
  right: 'right',
  bottom: 'bottom',
  left: 'left',
} as const satisfies KeyMap

/** A copy under the new names. Members that the map doesn't know are dropped. */
export function renameKeys(keys: KeyMap, record: null): null
export function renameKeys(keys: KeyMap, record: object): Record<string, unknown>
export function renameKeys(keys: KeyMap, record: object | null): Record<string, unknown> | null
export function renameKeys(keys: KeyMap, record: object | null): Record<string, unknown> | null {
  if (!record) return null
  const renamed: Record<string, unknown> = {}
  for (const [key, value] of Object.entries(record)) {
    const name = own(keys, key)
    if (name !== undefined) renamed[name] = value
  }
  return renamed
}

/** Renames the keys of the record at place `column` of each row: 2 in [row, column, record]. Changes the rows. */
export function renameChangeKeys<Row extends ReceivedRow>(
  keys: KeyMap,
  rows: Row[],
  column = 2,
): Row[] {
  for (const row of rows) {
    const value = row[column]
    if (typeof value === 'object' && value !== null) row[column] = renameKeys(keys, value)
  }
  return rows
}

/** A received command that styles cells and whole rows and columns. */
export interface StyleCommand {
  value?: PlainRecord | null
  rowChanges?: ReceivedRow[]
  colChanges?: ReceivedRow[]
  cellChanges?: ReceivedRow[]
}

/** Renames the attributes in the command itself, and gives that back. */
export function decodeStyleCommand<Command extends StyleCommand>(
  keys: KeyMap,
  command: Command,
): Command {
  if (command.value) command.value = renameKeys(keys, command.value)
  if (command.rowChanges) renameChangeKeys(keys, command.rowChanges, 1)
  if (command.colChanges) renameChangeKeys(keys, command.colChanges, 1)
  if (command.cellChanges) renameChangeKeys(keys, command.cellChanges)
  return command
}

/** A received command that styles rows or columns, and with them the cells that stand there. */
export interface DimensionStyleCommand {
  changes?: ReceivedRow[]
  cellChanges?: ReceivedRow[]
}

/** Renames the attributes in the command itself, and gives that back. */
export function decodeDimensionStyleCommand<Command extends DimensionStyleCommand>(
  keys: KeyMap,
  command: Command,
): Command {
  if (command.changes) renameChangeKeys(keys, command.changes, 1)
  if (command.cellChanges) renameChangeKeys(keys, command.cellChanges)
  return command
}

function invert(keys: KeyMap): KeyMap {
  return Object.fromEntries(Object.entries(keys).map(([name, short]) => [short, name]))
}
