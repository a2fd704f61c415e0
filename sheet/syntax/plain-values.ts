/** The number that a value spells and nothing else: `" 3 "` → 3, `""` and no value → 0, `"3 kg"` → NaN. */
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
