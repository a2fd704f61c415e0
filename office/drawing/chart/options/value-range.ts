/**
 * The range that an axis shows at least. As in office programs it begins at zero, so that bars are as
 * long as their values, unless the values are too close together to be told apart from there: then it
 * begins below them by half their distance.
 */
export function getShownRange(values: readonly number[]): { dataMin?: number; dataMax?: number } {
  let min = Number.POSITIVE_INFINITY
  let max = Number.NEGATIVE_INFINITY
  for (const value of values) {
    if (value < min) min = value
    if (value > max) max = value
  }
  const distance = max - min
  if (min > 0) return { dataMin: distance > 0 && distance < max / 6 ? min - distance / 2 : 0 }
  if (max < 0) return { dataMax: distance > 0 && distance < -min / 6 ? max + distance / 2 : 0 }
  return {}
}
