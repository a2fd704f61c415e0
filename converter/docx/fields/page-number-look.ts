import { scriptNumbers } from '../../script-numbers.ts'
import { engineFormat } from '../numbering/engine-format.ts'

/** No text that people write has more pages. */
export const mostPages = 500

/** How pages say their number, which is at most `highest`, as the mark `page_field` has it. */
export function pageNumberLook(
  format: string,
  highest = mostPages,
): { format: string; signs?: string } {
  const write = scriptNumbers.get(format)
  if (!write) return { format: engineFormat(format) }
  const signs = Array.from({ length: highest }, (_, index) => write(index + 1)).join('\n')
  return { format: 'decimal', signs }
}
