/** Of a list the first value, which is what its cell shows; any other value itself. */
export function getFirstValue(value: unknown): unknown {
  let first = value
  while (Array.isArray(first)) first = first[0]
  return first
}
