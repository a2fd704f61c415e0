/** Adds the ")" that a typed formula lacks. A text that this can't mend stays as it is. */
export function closeFormulaParens(text: string): string {
  if (!text.startsWith('=')) return text
  let open = 0
  let isInString = false
  for (const character of text) {
    if (character === '"') isInString = !isInString
    if (isInString) continue
    if (character === '(') open++
    if (character === ')') open--
    if (open < 0) return text
  }
  return isInString ? text : text + ')'.repeat(open)
}
