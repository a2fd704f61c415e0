import { formatListNumber } from '#office/schema/lists/formats/list-formats.ts'

/** A number as it stands in a text. What can't be written in its format is plain. */
export const writtenNumber = (format: string, number: number): string =>
  format === 'none' ? '' : formatListNumber(format, number) || String(number)
