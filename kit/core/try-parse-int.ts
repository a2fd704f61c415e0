/** The whole number that a text of decimal digits writes; NaN for any other text. */
export function tryParseInt(text: string): number {
  return /^-?\d+$/.test(text) ? Number(text) : Number.NaN
}
