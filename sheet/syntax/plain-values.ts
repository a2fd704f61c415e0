/**
 * The number that a whole value stands for: texts with white space around them count, an empty one is
 * 0. NaN when it stands for none.
 */
export function toNumber(value: unknown): number {
  switch (typeof value) {
    case 'number':
      return value
    case 'string':
    case 'boolean':
      return Number(value)
    default:
      return value === null || value === undefined ? 0 : Number.NaN
  }
}

/** For apps that embed the engine */
export function isBooleanValue(value: unknown): value is boolean {
  return value === true || value === false
}
