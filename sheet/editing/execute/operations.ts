import type { CommandName, CommandRecord } from '../commands/command-map.ts'

/** What runs for a command. Records are taken as they are, so they must be well formed. */
export type Operations<Owner, Result = unknown> = {
  readonly [Name in CommandName]?: (owner: Owner, record: CommandRecord<Name>) => Result
}

/** Undefined for a command that isn't in the table. Records come from others, too, with whatever name. */
export function runOperation<Owner, Result, Name extends CommandName>(
  operations: Operations<Owner, Result>,
  owner: Owner,
  record: CommandRecord<Name>,
): Result | undefined {
  const name = record.cmd as Name
  return Object.hasOwn(operations, name) ? operations[name]?.(owner, record) : undefined
}

/** As `runOperation`, and answers whether the command is in the table. */
export function takeCommand<Owner>(
  operations: Operations<Owner>,
  owner: Owner,
  record: CommandRecord,
): boolean {
  runOperation(operations, owner, record)
  return Object.hasOwn(operations, record.cmd)
}
