/** Takes the first occurrence of `item` out of the list itself and gives the same list. */
export function removeItems<T>(list: T[], item: T): T[] {
  const index = list.indexOf(item)
  if (index >= 0) list.splice(index, 1)
  return list
}
