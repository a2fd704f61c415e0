import type { CommandRecord } from '../commands/command-record.ts'
import type { EditContext } from './edit-context.ts'
import type { Records } from './records.ts'

/* Edits that are a single record: the function that creates it takes the arguments of the edit. */

/** For edits that need no check. */
export function withoutChecks<Args extends readonly unknown[]>(
  create: (...args: Args) => CommandRecord,
) {
  return (_: EditContext, ...args: Args): Records => [create(...args)]
}

/** For what lies on a sheet beside its cells, such as pictures: the protection of the whole sheet counts. */
export function onSheet<Args extends readonly unknown[]>(
  create: (id: string, ...args: Args) => CommandRecord,
) {
  return async (context: EditContext, id: string, ...args: Args): Promise<CommandRecord> => {
    await context.demandSheet(id)
    await context.demandSheetRights([id])
    return create(id, ...args)
  }
}
