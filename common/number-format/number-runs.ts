import { trimEnd } from 'es-toolkit'
import type { FormatToken } from './format-tokens.ts'
import type { NumberFormatLocale } from './number-format-locale.ts'
import { withoutBackslashes, writeNumber } from './number-writer.ts'

/**
 * Joins to each run of placeholders what belongs to its number, such as the blank, the slash and the
 * denominator of "# ?/16".
 */
export function joinNumberRuns(tokens: readonly FormatToken[]): FormatToken[] {
  const joined: FormatToken[] = []
  for (let at = 0; at < tokens.length; at++) {
    const token = tokens[at]!
    let { text } = token
    while (token.isPlaceholder && belongsToRun(tokens[at + 1], tokens[at + 2]))
      text += tokens[++at]!.text
    joined.push({ ...token, text })
  }
  return joined
}

function belongsToRun(next: FormatToken | undefined, after: FormatToken | undefined): boolean {
  if (!next) return false
  if (next.kind === '?' || next.kind === 'D') return true
  if (!after || (next.kind !== ' ' && next.kind !== 't')) return false
  return /^[?D ]$/.test(after.kind) || (after.kind === 't' && after.text === '/')
}

/**
 * The text of each run. All runs of a section show one number together: "000-0000" in three runs with
 * literals between them is still one number of seven digits.
 */
export function writeNumberRuns(
  runs: readonly string[],
  value: number,
  locale: NumberFormatLocale,
): string[] {
  const magnitude = Math.abs(value)
  const texts = layOut(runs, magnitude).map(text => locale.toLocaleNumber(text))
  if (value < 0) texts[0] = `-${texts[0]}`
  return texts
}

function layOut(runs: readonly string[], value: number): string[] {
  const written = writeNumber(runs.join(''), value)
  if (runs.length === 1) return [written]
  if (written.includes('E')) return runs.map(run => writeNumber(run, value))
  const plain = runs.map(run => withoutBackslashes(run))
  const decimal = plain.findIndex(run => run.includes('.'))
  return decimal < 0 ? spreadInteger(plain, written) : spreadDecimal(plain, decimal, written)
}

/** From the end, each run takes as many characters as it is long, and the first one all the rest. */
function spreadInteger(runs: readonly string[], written: string): string[] {
  const texts: string[] = []
  let left = written.length
  for (const [at, run] of [...runs.entries()].reverse()) {
    // Commas behind the last digit divide by a thousand, and show nothing.
    const { length } = left === written.length ? trimEnd(run, ',') : run
    const from = at === 0 ? 0 : Math.max(left - length, 0)
    texts.unshift(written.slice(from, left))
    left = from
  }
  return texts
}

/**
 * `decimal` is the place of the run with the point. The runs up to that one share the whole part as in `spreadInteger`. From
 * that one on, each takes as many decimals as it is long.
 */
function spreadDecimal(runs: readonly string[], decimal: number, written: string): string[] {
  const point = written.indexOf('.')
  const texts = runs.map(() => '')
  let left = point
  for (let at = decimal; at >= 0; at--) {
    const [integer = ''] = runs[at]!.split('.')
    const from = at === 0 ? 0 : Math.max(left - integer.replace(/[^0#]/g, '').length, 0)
    texts[at] = written.slice(from, left)
    left = from
  }
  let next = point + 1
  for (let at = decimal; at < runs.length; at++) {
    const run = runs[at]!
    const length = at === decimal ? run.length - run.indexOf('.') - 1 : run.length
    texts[at] += (at === decimal ? '.' : '') + written.slice(next, next + length)
    next += length
  }
  return texts
}
