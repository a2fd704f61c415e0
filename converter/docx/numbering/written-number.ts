import { formatListNumber } from '#office/schema/lists/formats/list-formats.ts'
import { scriptNumbers } from '../../script-numbers.ts'
import { engineFormat } from './engine-format.ts'

/** A number as it stands in a text. What can't be written in its format is plain. */
export function writtenNumber(format: string, number: number): string {
  if (format === 'none') return ''
  const written = scriptNumbers.get(format)?.(number)
  return written ?? (formatListNumber(engineFormat(format), number) || String(number))
}
