/**
 * Older text files have a date in one number of 32 bits: from the lowest bit up, minutes, hours, days, months and years
 * since 1900. Undefined where none is stored.
 */
export function readPackedDate(bits: number): string | undefined {
  if (bits === 0) return undefined
  const two = (shift: number, mask: number) => String((bits >>> shift) & mask).padStart(2, '0')
  const year = 1900 + ((bits >>> 20) & 511)
  return `${year}-${two(16, 15)}-${two(11, 31)}T${two(6, 31)}:${two(0, 63)}:00Z`
}
