import {
  alignmentKeysByShort,
  borderSides,
  type DimensionStyleCommand,
  decodeDimensionStyleCommand,
  decodeStyleCommand,
  fontKeysByShort,
  type KeyMap,
  type ReceivedRow,
  renameChangeKeys,
  type StyleCommand,
} from '../../model/style/short-keys.ts'
import type { CommandRecord } from './command-record.ts'

const keysByType: ReadonlyMap<string, KeyMap> = new Map([
  ['font', fontKeysByShort],
  ['alignment', alignmentKeysByShort],
  ['border', borderSides],
])

/** The members of commands that may have styles with short names */
interface EncodedStyles extends StyleCommand, DimensionStyleCommand {
  readonly data?: { readonly format?: Readonly<Record<string, ReceivedRow[] | undefined>> }
}

/**
 * Stored and sent records may write styles with short names, and have the author of a comment beside it. Writes
 * the long names into the record, and the author into the comment, and gives the record back.
 */
export function decodeCommand<Command extends CommandRecord>(command: Command): Command {
  const record: { readonly [member: string]: unknown } & CommandRecord = command
  // `CommandRecord` only knows the long names, and is readonly for everybody else.
  const encoded = command as object as EncodedStyles
  switch (record.cmd) {
    case 'compound':
      for (const action of record.actions) decodeCommand(action)
      break
    case 'insert_row':
    case 'insert_col': {
      const format = encoded.data?.format
      for (const [type, keys] of keysByType) renameChangeKeys(keys, format?.[type] ?? [])
      break
    }
    case 'font':
    case 'alignment':
    case 'border':
      renameChangeKeys(keysByType.get(record.cmd)!, encoded.changes ?? [])
      break
    case 'row_style':
    case 'col_style': {
      const keys = keysByType.get(record.type)
      if (keys) decodeDimensionStyleCommand(keys, encoded)
      break
    }
    case 'global_style': {
      const keys = keysByType.get(record.type)
      if (keys) decodeStyleCommand(keys, encoded)
      break
    }
    case 'create_comment':
    case 'reply_comment':
    case 'reopen_comment':
    case 'resolve_comment':
    case 'edit_comment':
      // Whoever sends the record is the author, whatever the comment says. Without a `uid` it has none.
      Object.assign(record.json, { author: record.uid })
  }
  return command
}
