import { isRecord } from '#common/is-record.ts'

/** The value at a path of own members, such as "size" or "owner.name" or "rows.0.id". */
export function getPropByString(value: unknown, path: string): unknown {
  // A member whose own name has a dot, such as "a.b", goes before the member "b" of "a".
  if (isRecord(value) && Object.hasOwn(value, path)) return value[path]
  let found = value
  for (const key of path.split('.')) {
    if (typeof found !== 'object' || found === null || !Object.hasOwn(found, key)) return undefined
    found = Reflect.get(found, key)
  }
  return found
}
