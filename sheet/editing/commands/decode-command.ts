import type { CommandRecord } from './command-record.ts'

/* Stored and sent records may write styles with short names. */

const fontNames = new Map([
  ['n', 'name'],
  ['sz', 'size'],
  ['b', 'bold'],
  ['i', 'italic'],
  ['s', 'strike'],
  ['u', 'underline'],
  ['c', 'color'],
])
const alignmentNames = new Map([
  ['h', 'halign'],
  ['v', 'valign'],
  ['w', 'wrap'],
  ['r', 'readingOrder'],
])
const sides = ['top', 'right', 'bottom', 'left']
const borderNames = new Map([
  ...sides.map((side, index) => [String(index), side] as const),
  ...sides.map(side => [side, side] as const),
])

const namesByType = new Map([
  ['font', fontNames],
  ['alignment', alignmentNames],
  ['border', borderNames],
])

const commentCommands = new Set([
  'create_comment',
  'reply_comment',
  'reopen_comment',
  'resolve_comment',
  'edit_comment',
])

type Names = ReadonlyMap<string, string>
type Row = unknown[]

function expandValue(value: unknown, names: Names): unknown {
  if (typeof value !== 'object' || value === null) return value
  const known = Object.entries(value).flatMap(([key, member]) => {
    const name = names.get(key)
    return name ? [[name, member]] : []
  })
  return Object.fromEntries(known)
}

/** Of rows that end with a style value */
function expandRows(rows: unknown, names: Names): void {
  if (!Array.isArray(rows)) return
  for (const row of rows as Row[]) row[row.length - 1] = expandValue(row.at(-1), names)
}

/** Writes the long names into the record, and gives it back. */
export function decodeCommand<Command extends CommandRecord>(command: Command): Command {
  const record = command as Record<string, unknown> & CommandRecord
  const { cmd } = record
  const names = namesByType.get(cmd) ?? namesByType.get(String(record.type))
  if (cmd === 'compound') {
    for (const action of record.actions as CommandRecord[]) decodeCommand(action)
  } else if (cmd === 'insert_row' || cmd === 'insert_col') {
    const { format = {} } = (record.data ?? {}) as { format?: Record<string, unknown> }
    for (const [type, typeNames] of namesByType) expandRows(format[type], typeNames)
  } else if (commentCommands.has(cmd)) {
    Object.assign(record.json as object, { author: record.uid })
  } else if (namesByType.has(cmd)) {
    expandRows(record.changes, names!)
  } else if (names && (cmd === 'row_style' || cmd === 'col_style' || cmd === 'global_style')) {
    if ('value' in record) Object.assign(record, { value: expandValue(record.value, names) })
    for (const list of ['changes', 'rowChanges', 'colChanges', 'cellChanges']) {
      expandRows(record[list], names)
    }
  }
  return command
}
