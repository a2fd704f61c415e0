/** Every line break as one LF, as the parser counts them. */
export function normalizeLineBreaks(text: string): string {
  return text.replace(/\r\n?/g, '\n')
}
