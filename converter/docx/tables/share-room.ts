import { sum } from 'es-toolkit'
import type { Room } from '../lines/text-room.ts'

/**
 * Gives columns `width` px together, as browsers and office programs do: first what their longest words need, and
 * of the rest the more to a column the longer its lines are. Where all lines fit, the columns are as equal as they
 * let them be; where not even the words do, the widest columns give way.
 */
export function shareRoom(columns: readonly Room[], width: number): number[] {
  const leasts = columns.map(({ least }) => least)
  const mosts = columns.map(({ most }) => most)
  const [words, lines] = [sum(leasts), sum(mosts)]
  if (width >= lines) {
    const level = levelOf(mosts, width, Math.max)
    return mosts.map(most => Math.max(most, level))
  }
  if (width <= words) {
    const level = levelOf(leasts, width, Math.min)
    return leasts.map(least => Math.min(least, level))
  }
  const share = (width - words) / (lines - words)
  return columns.map(({ least, most }) => least + (most - least) * share)
}

/** Columns of a table that is narrower than it was take from each other what their longest words need. */
export function keepWords(widths: readonly number[], columns: readonly Room[]): number[] {
  const spares = widths.map((width, at) => width - columns[at]!.least)
  const lacking = sum(spares.map(spare => Math.max(-spare, 0)))
  const free = sum(spares.map(spare => Math.max(spare, 0)))
  if (lacking === 0) return [...widths]
  if (lacking >= free) return shareRoom(columns, sum(widths))
  return widths.map((width, at) => {
    const spare = spares[at]!
    return spare < 0 ? width - spare : width - (spare * lacking) / free
  })
}

/** What each of the columns has at least, or at most, so that all of them take up `width`. */
function levelOf(
  widths: readonly number[],
  width: number,
  pick: (one: number, other: number) => number,
): number {
  let level = width / widths.length
  // Those beyond it keep their own width, and the others share the rest: each turn settles one at least.
  for (const _ of widths) {
    const settled = widths.filter(own => own !== level && pick(own, level) === own)
    if (settled.length === widths.length) return level
    level = (width - sum(settled)) / (widths.length - settled.length)
  }
  return level
}
