const dateForm = /^[+-]?\d+-\d+-\d+(?:T[\d:.]+)?$/

/**
 * The moment of a date such as "2024-05-01T12:00:00" in ms, as if it was universal time; not a number for any other text.
 * Some programs add a time zone, which cells don't have.
 */
export function readStoredTime(text: string): number {
  const local = text.replace(/(?:Z|[+-]\d\d:?\d\d)$/i, '')
  // Of other texts browsers guess: "TOTAL 5" would be a day in 2001.
  if (!dateForm.test(local)) return Number.NaN
  return Date.parse(`${local}${local.includes('T') ? '' : 'T00:00'}Z`)
}
