/** One for all numbers, of which a workbook may have millions. */
const view = new DataView(new ArrayBuffer(8))

/**
 * Reads a number of 30 bits: a whole one, or the upper bits of a floating-point one. The two lowest bits tell which
 * it is, and whether it is stored 100 times as large.
 */
export function unpackNumber(packed: number): number {
  const isWhole = (packed & 2) !== 0
  const isHundredfold = (packed & 1) !== 0
  // The lower half is never set, and stays 0.
  view.setUint32(0, packed & ~3)
  const value = isWhole ? packed >> 2 : view.getFloat64(0)
  return isHundredfold ? value / 100 : value
}
