/** The least that is asked of a cell's style here. */
interface QuotePrefixed {
  getQuotePrefix(): boolean
}

// Line feed and carriage return stay.
// biome-ignore lint/suspicious/noControlCharactersInRegex: these are what it removes
const controlChars = /[\u0000-\u0009\u000b\u000c\u000e-\u001f\u007f-\u009f]/g

/** Whether a value is written as a formula. A cell with it computes it, unless its style has a quote prefix. */
export function isFormulaText(value: unknown): value is string {
  return typeof value === 'string' && value.startsWith('=')
}

/** As `isFormulaText`, with the cell's style: a quote prefix makes plain text of it. */
export function isFormulaInput(text: string, style?: QuotePrefixed | null): boolean {
  return text.startsWith('=') && !style?.getQuotePrefix()
}

/** A formula as its parser takes it. People may leave the sign out where nothing but a formula can stand. */
export function withoutEqualSign(formula: string): string {
  return formula.replace(/^=/, '')
}

export function removeControlChars(text: string): string {
  return text.replace(controlChars, '')
}

export function replaceNbsp(text: string): string {
  return text.replaceAll('\u00a0', ' ')
}

/** What a cell takes of a text that was typed or pasted */
export function cleanInputText(text: string): string {
  return replaceNbsp(removeControlChars(text))
}
