import { NumberFormatter } from '#common/number-format/number-formatter.ts'
import type { CellStyles } from './cell-styles.ts'
import { respellCode } from './respell-code.ts'

const formatter = new NumberFormatter()

/** For a cell whose text is repeated from side to side. Formats do so with single signs, such as those of lines. */
export function filledWith(styles: CellStyles, id: number, text: string): number {
  if (text.length !== 1) return id
  const { alignment, numberFormat } = styles.formatOf(id)
  if (!alignment.fills || numberFormat) return id
  const code = respellCode(`General;-General;General;*${text}`)
  return repeats(code, text)
    ? styles.change(id, `filled with ${text}`, format => ({ ...format, numberFormat: code }))
    : id
}

/** Letters and digits may mean something else in a format. */
function repeats(code: string, text: string): boolean {
  try {
    return formatter.format(code, text).fill !== undefined
  } catch {
    return false
  }
}
