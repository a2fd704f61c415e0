/**
 * A copy of the list, changed as `splice` changes a list. Web views older than Chrome 110 have no
 * `toSpliced`.
 */
export function spliced<Element>(
  list: readonly Element[],
  start: number,
  deleteCount: number,
  ...added: readonly Element[]
): Element[] {
  const copy = [...list]
  copy.splice(start, deleteCount, ...added)
  return copy
}
