const percentFormat = /^[#0]+(?:\.[#0]+)?%$/

/** Also for a cell without a code. */
export function isGeneralFormat(code: string | null | undefined): boolean {
  return !code || code.toLowerCase() === 'general'
}

/** Whether the code shows a plain percentage, such as "0%" and "0.00%". */
export function isPercentFormat(code: string | null | undefined): boolean {
  return percentFormat.test(code ?? '')
}
