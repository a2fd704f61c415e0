import { own, setOwn } from '#common/own.ts'

export type Lists<T> = Record<string, T[]>

/** Lists under two keys, such as the effects of a change by sheet id and by the name of the plugin. */
export type NestedLists<T> = Record<string, Lists<T>>

/** Appends to the list under the key, which it makes on first use. */
function pushList<T>(lists: Lists<T>, key: string, value: T): void {
  const list = own(lists, key)
  if (list) list.push(value)
  else setOwn(lists, key, [value])
}

/** Appends to the list under both keys and makes the levels on first use. */
export function pushNested<T>(lists: NestedLists<T>, key1: string, key2: string, value: T): void {
  let inner = own(lists, key1)
  if (!inner) {
    inner = {}
    setOwn(lists, key1, inner)
  }
  pushList(inner, key2, value)
}
