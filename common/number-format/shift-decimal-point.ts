/** The value × 10^`places`, exact because the point moves in the decimal text. */
export function shiftDecimalPoint(value: number, places: number): number {
  const [mantissa, exponent = 0] = String(value).split('e')
  return Number(`${mantissa}e${Number(exponent) + places}`)
}
