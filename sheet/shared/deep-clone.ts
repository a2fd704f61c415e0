/** A copy through the value's JSON, so that records of the engine become plain ones. Plain data is for `copyPlain`. */
export function deepClone<T>(value: T): T {
  return typeof value === 'object' && value !== null ? JSON.parse(JSON.stringify(value)) : value
}
