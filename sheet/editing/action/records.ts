import type { CommandRecord } from '../commands/command-record.ts'

/** What an edit does to the workbook, one after the other. */
export type Records = readonly CommandRecord[]
