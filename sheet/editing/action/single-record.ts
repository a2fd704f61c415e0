import type { CommandRecord } from '../commands/command-record.ts'
import type { EditContext } from './edit-context.ts'
import type { Records } from './records.ts'

/* Edits of which one record says all: its creator takes the arguments of the edit. */

/** Nothing stands against it. */
export function withoutChecks<Args extends readonly unknown[]>(
  create: (...args: Args) => CommandRecord,
) {
  return (_: EditContext, ...args: Args): Records => [create(...args)]
}

/** It changes something beside the cells of a sheet, whose protection as a whole counts. */
export function onSheet<Args extends readonly unknown[]>(
  create: (id: string, ...args: Args) => CommandRecord,
) {
  return async (context: EditContext, id: string, ...args: Args): Promise<CommandRecord> => {
    await context.demandSheet(id)
    await context.demandSheetRights([id])
    return create(id, ...args)
  }
}
