/** The two lowest bits tell what the others are: a whole number or the front of another, or 100 times it. */
export function unpackNumber(packed: number): number {
  const isWhole = (packed & 2) !== 0
  const view = new DataView(new ArrayBuffer(8))
  view.setUint32(0, packed & ~3)
  const value = isWhole ? packed >> 2 : view.getFloat64(0)
  return packed & 1 ? value / 100 : value
}
