/** What is filled or stacked has no gaps: what lies between two values is on the line that joins them. */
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
