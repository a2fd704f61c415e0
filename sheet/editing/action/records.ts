import type { CommandRecord } from '../commands/command-record.ts'

/**
 * What an edit does to the workbook, one after the other. The functions that build records are named after what they leave
 * behind: `buildMerged` leaves merged cells, `buildNoLink` cells without a link.
 */
export type Records = readonly CommandRecord[]
