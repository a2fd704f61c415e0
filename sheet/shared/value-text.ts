/** Rich text gives its plain text. */
export function valueToString(value: unknown): string {
  return value === null || value === undefined ? '' : String(value)
}
