import { secondsPerDay } from '../days.ts'
import { padDecimal } from './decimal-digits.ts'
import type { SerialDateParts } from './serial-date.ts'

/** seconds */
const elapsedUnits = [
  ['h', 3600],
  ['m', 60],
  ['s', 1],
] as const

/**
 * The time passed since serial 0, counted in one unit: "[h]" goes on beyond 24. Beside a larger unit, as in
 * "[h]:[mm]", it is what that one leaves. `blocks` are all of the section.
 */
export function writeElapsed(
  block: string,
  date: SerialDateParts,
  blocks: readonly string[],
): string {
  const letters = block.slice(1, -1)
  const unit = elapsedUnits.findIndex(([letter]) => letter === letters[0])
  if (unit < 0 || !/^(.)\1?$/.test(letters)) throw new Error(`bad abstime format: ${block}`)
  const larger = elapsedUnits
    .slice(0, unit)
    .findLast(([letter]) => blocks.some(one => one[1] === letter))
  const passed = secondsPerDay * date.days + date.seconds
  const counted = larger ? passed % larger[1] : passed
  return padDecimal(Math.floor(counted / elapsedUnits[unit]![1]), letters.length)
}
