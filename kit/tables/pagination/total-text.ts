/*
 * Fills a pagination format with its counts, then puts the singular or plural word in place of
 * `{items}`, as the mode and the counts decide.
 */
import type { TotalTextMode } from './pagination-props.ts'

type Count = number | string

export interface TotalCounts {
  readonly start: Count
  readonly end: Count
  readonly total: Count
  readonly filteredCount: Count
  readonly selectedCount: Count
}

interface Words {
  readonly item: string
  readonly items: string
}

/** Markup with placeholders for the counts and for the word "items". */
export function totalTextFormats(selected: string): Record<TotalTextMode, string> {
  return {
    total: '{total} {items}',
    range: '{start}-{end} {items}',
    filter: '{filteredCount} {items}',
    select: `<span class="selected-item">{selectedCount}</span> / {total} {items} ${selected}`,
  }
}

export function totalText(
  format: string,
  mode: TotalTextMode,
  counts: TotalCounts,
  words: Words,
): string {
  // Of equal placeholders only the first is filled. The replacement is a function, so that a "$&"
  // in a value is taken as plain text.
  const filled = (Object.keys(counts) as (keyof TotalCounts)[]).reduce(
    (text, name) => text.replace(`{${name}}`, () => String(counts[name])),
    format,
  )
  return filled.replace('{items}', () => (isOne(mode, counts) ? words.item : words.items))
}

/** Of selected rows their own number decides, though the word stands behind the total: "1 / 20 item". */
function isOne(mode: TotalTextMode, counts: TotalCounts): boolean {
  // Rows 21 to 21 are one item, rows 21 to 40 several, whatever the total is.
  if (mode === 'range') return Number(counts.start) === Number(counts.end)
  const names = { total: 'total', filter: 'filteredCount', select: 'selectedCount' } as const
  return Number(counts[names[mode]]) === 1
}
