/** Adds the ")" that a typed formula lacks. A text that this can't mend stays as it is. */
export function closeFormulaParens(text: string): string {
  if (!text.startsWith('=')) return text
  let open = 0
  /** The quote that ends the string, or the sheet's name, in which the text is */
  let openQuote = ''
  for (const character of text) {
    if (openQuote) {
      if (character === openQuote) openQuote = ''
      continue
    }
    if (character === '"' || character === "'") openQuote = character
    if (character === '(') open++
    if (character === ')') open--
    if (open < 0) return text
  }
  return openQuote ? text : text + ')'.repeat(open)
}
