import type { CommandRecord } from '../commands/command-record.ts'

/**
 * What runs for a command. Each names the members of its record that it reads; they are taken as they
 * are, so a record must be well formed.
 */
export type Operation<Owner> = (owner: Owner, record: never) => unknown
export type Operations<Owner> = ReadonlyMap<string, Operation<Owner>>

export function listOperations<Owner>(
  entries: readonly (readonly [cmd: string, run: Operation<Owner>])[],
): Operations<Owner> {
  return new Map(entries)
}

/** False for a command that isn't in the table. */
export function runOperation<Owner>(
  operations: Operations<Owner>,
  owner: Owner,
  record: CommandRecord,
): boolean {
  const operation = operations.get(record.cmd)
  operation?.(owner, record as never)
  return operation !== undefined
}
