import { startOfText } from '#common/text/code-points.ts'
import { formatListNumber, levelPlaceholder } from './list-formats.ts'

/** A level of a list while its items are counted. */
export interface CountedLevel {
  readonly level: number
  readonly start: number
  /** the next item's number, which `countListItem` changes */
  index: number
}

/** Counts one more item at the level: its numbers from level 0 on. */
export function countListItem(levels: readonly CountedLevel[], level: number): readonly number[] {
  const path: number[] = []
  for (const record of levels) {
    if (record.level > level) {
      record.index = record.start
      continue
    }
    // A lower level that has no item yet counts as having given its first number.
    if (record.level === level || record.index === record.start) record.index++
    path.push(record.index - 1)
  }
  return path
}

/** characters of a marker: some numbers are whole sentences, and a template may ask for hundreds of them */
const longestText = 100

/** A marker's template with the numbers, or bullets, of the levels that it names. */
export function fillListText(
  template: string,
  levels: readonly { readonly format: string }[],
  path: readonly number[],
): string {
  const text = template.replace(levelPlaceholder, (_placeholder, digit: string) => {
    const shown = Number(digit) - 1
    const n = path[shown]
    return n === undefined ? '' : formatListNumber(levels[shown]!.format, n)
  })
  return startOfText(text, longestText)
}
