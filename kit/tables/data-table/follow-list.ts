/**
 * Makes a computed value depend on which elements a reactive list has, and in which order. `includes`
 * does that while it searches the plain list; a loop would make each element reactive, which is slow.
 */
export function followList<List extends readonly unknown[]>(list: List): List {
  list.includes(undefined)
  return list
}
