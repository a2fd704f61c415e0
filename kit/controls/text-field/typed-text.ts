/** A function gives the text that may stay; an expression matches what must go. */
export type Mask = RegExp | ((text: string) => string)

export interface TextFilter {
  readonly mask?: Mask
  /** Keep only a whole number. */
  readonly numberOnly?: boolean
}

/** What stays of a typed text. */
export function filterText(text: string, { mask, numberOnly }: TextFilter): string | number {
  const masked = applyMask(text, mask)
  return numberOnly ? wholeNumber(masked) : masked
}

function applyMask(text: string, mask: Mask | undefined): string {
  if (!mask) return text
  return typeof mask === 'function' ? mask(text) : text.replace(mask, '')
}

/** Text that is no number yet, such as a single minus sign, stays text. */
function wholeNumber(text: string): string | number {
  const digits = text.replace(/\D/g, '')
  // As a number, "-0" would lose its sign while the person still types: it becomes "-".
  const written = text.startsWith('-')
    ? `-${digits.replace(/^0+/, '')}`
    : digits.replace(/^0+(?=\d)/, '')
  const number = Number(written)
  // A larger number would lose its last digits.
  return /\d/.test(written) && Number.isSafeInteger(number) ? number : written
}
