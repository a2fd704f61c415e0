/** Makes room in a list of rows or columns. A list that ends before `index` has nothing to move. */
export function insertLines<T>(list: (T | undefined)[], index: number, count: number): void {
  if (index >= list.length) return
  // Splicing would take each new line as an argument, and there may be more than a call can have.
  list.length += count
  list.copyWithin(index + count, index)
  list.fill(undefined, index, index + count)
}

export function removeLines<T>(list: (T | undefined)[], index: number, count: number): void {
  list.splice(index, count)
}

/** Two neighbouring blocks change places: `count` lines from `start` on, and the `shift` lines after. */
export function swapLines<T>(
  list: (T | undefined)[],
  start: number,
  count: number,
  shift: number,
): void {
  if (start >= list.length) return
  const first = list.slice(start, start + count)
  list.length = Math.max(list.length, start + count + shift)
  list.copyWithin(start, start + count, start + count + shift)
  for (let at = 0; at < count; at++) list[start + shift + at] = first[at]
}
