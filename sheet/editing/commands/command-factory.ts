/*
 * Everything that makes records, for hosts that run commands of their own. It only puts its
 * arguments under the names that `CommandMap` gives them.
 */

export * from './cell-commands.ts'
export { createCompoundCommand } from './command-record.ts'
export * from './comment-commands.ts'
export * from './drawing-commands.ts'
export * from './filter-commands.ts'
export * from './line-commands.ts'
export * from './pivot-commands.ts'
export * from './rule-commands.ts'
export * from './workbook-commands.ts'
export * from './worksheet-commands.ts'
