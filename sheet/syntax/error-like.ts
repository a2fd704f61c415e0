import { type ErrorValue, errorsByText, isError } from './error-values.ts'

/** Errors, texts that spell one, and what is no finite number. */
export function isErrorLike(value: unknown): boolean {
  if (typeof value === 'number') return !Number.isFinite(value)
  return isError(value) || (typeof value === 'string' && errorsByText.has(value))
}

/** What an error shows. A text is given as it is, as it may spell one. */
export function getErrorText(value: unknown): string | undefined {
  if (isError(value)) return value.message
  return typeof value === 'string' ? value : undefined
}

export function isErrorOf(value: unknown, error: ErrorValue): boolean {
  return getErrorText(value) === error.message
}
