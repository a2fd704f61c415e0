/** `Array.isArray` for readonly lists too, which TypeScript's own declaration doesn't tell apart. */
export function isList(value: unknown): value is readonly unknown[] {
  return Array.isArray(value)
}
