/** The least that is asked of a cell's style here. */
interface QuotePrefixed {
  getQuotePrefix(): boolean
}

const quotedString = /^"(?:[^"]|"")*"$/
const percentFormat = /^[#0]+(?:\.[#0]+)?%$/
// Line feed and carriage return stay.
// biome-ignore lint/suspicious/noControlCharactersInRegex: these are what it removes
const controlChars = /[\u0000-\u0009\u000b\u000c\u000e-\u001f\u007f-\u009f]/g

/** Whether a cell with this text computes it. A style with quote prefix makes it plain text. */
export function isFormulaInput(text: string, style?: QuotePrefixed | null): boolean {
  return text.startsWith('=') && !style?.getQuotePrefix()
}

/** Whether the whole text is one literal in double quotes, inner quotes being doubled. */
export function isQuotedString(text: string): boolean {
  return quotedString.test(text)
}

export function isUnquotedText(value: unknown): value is string {
  return typeof value === 'string' && value !== '' && !isQuotedString(value)
}

export function isGeneralFormat(code: string | null | undefined): boolean {
  return !code || code.toLowerCase() === 'general'
}

/** Whether the code shows a plain percentage, such as "0%" and "0.00%". */
export function isPercentFormat(code: string | null | undefined): boolean {
  return percentFormat.test(code ?? '')
}

export function removeControlChars(text: string): string {
  return text.replace(controlChars, '')
}

export function replaceNbsp(text: string): string {
  return text.replaceAll('\u00a0', ' ')
}
