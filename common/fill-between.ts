/**
 * The values of a chart's series without gaps, for areas and stacks, which have none: what is missing between two values
 * lies on the line that joins them. Gaps at the ends stay.
 */
export function fillBetween(values: readonly (number | null)[]): (number | null)[] {
  const filled = [...values]
  let last = -1
  values.forEach((value, at) => {
    if (value === null) return
    const start = values[last]
    if (typeof start === 'number') {
      for (let between = last + 1; between < at; between++) {
        filled[between] = start + ((value - start) * (between - last)) / (at - last)
      }
    }
    last = at
  })
  return filled
}
