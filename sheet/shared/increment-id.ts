/**
 * The next id of the same length, counting in lower-case hexadecimal digits. Characters that can't
 * count up are passed over. Callers repeat it until the id is free.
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
