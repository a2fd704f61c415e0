import { formatListNumber } from '#office/schema/lists/formats/list-formats.ts'
import { scriptNumbers } from '../../script-numbers.ts'
import { engineFormat } from './engine-format.ts'
import type { NumberingLevel } from './numbering-level.ts'

/** What stands before an item: the text of its level with the numbers of this and the levels above. */
export function numberText(
  { text, plainNumbers }: NumberingLevel,
  levels: readonly NumberingLevel[],
  numbers: readonly number[],
): string {
  return text.replace(/%([1-9])/g, (_, digit) => {
    const at = Number(digit) - 1
    const number = numbers[at]
    const format = levels[at]?.format ?? 'decimal'
    // A number doesn't repeat the bullets of the levels above it.
    if (number === undefined || format === 'bullet') return ''
    return writtenNumber(plainNumbers ? 'decimal' : format, number)
  })
}

/** Word processors count no further. Many formats repeat a letter the more often the higher a number is. */
const highest = 0x7fff

/** A number as it stands in a text. What can't be written in its format is plain. */
export function writtenNumber(format: string, number: number): string {
  if (format === 'none') return ''
  if (number < 0 || number > highest) return String(number)
  const written = scriptNumbers.get(format)?.(number)
  return written ?? (formatListNumber(engineFormat(format), number) || String(number))
}
