/**
 * The next id of the same length, counting in lower-case hexadecimal digits. Characters that can't
 * count up are passed over; all behind the one that does become 0.
 */
export function incrementId(id: string): string {
  for (let at = id.length - 1; at >= 0; at--) {
    const digit = id[at]!
    if (!/[0-9a-e]/.test(digit)) continue
    const next = (Number.parseInt(digit, 16) + 1).toString(16)
    return id.slice(0, at) + next + '0'.repeat(id.length - at - 1)
  }
  return '0'.repeat(id.length)
}

/**
 * The next id that isn't taken. It is longer only where counting up comes to no free one. Never random, as everybody
 * who works on a workbook has to find the same.
 */
export function findFreeId(id: string, taken: ReadonlySet<string>): string {
  let free = incrementId(id)
  for (let left = taken.size; taken.has(free); left--) {
    free = left > 0 ? incrementId(free) : `${free}0`
  }
  return free
}
