import type { Properties } from './properties.ts'

/** Whether the text of a paragraph, or the columns of a table, a section or a sheet, run from the right to the left. */
export const runsLeft = (look: Properties): boolean =>
  /^rl/.test(look.get('style:writing-mode') ?? '')
