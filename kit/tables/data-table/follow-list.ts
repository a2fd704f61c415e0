/**
 * For computed values: makes them follow which elements a reactive list has, in which order. A search
 * does that at the speed of the plain list, where reading each element would make it reactive.
 */
export function followList<List extends readonly unknown[]>(list: List): List {
  list.includes(undefined)
  return list
}
