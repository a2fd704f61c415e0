export function isDefined<T>(value: T): value is NonNullable<T> {
  return value !== null && value !== undefined
}

/** Whether a cell with this value shows nothing. */
export function isEmptyValue(value: unknown): value is null | undefined | '' {
  return value === null || value === undefined || value === ''
}
