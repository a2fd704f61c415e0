/**
 * The text in one of the styles that its label has by name. Undefined for a text with a brace, at which the library would
 * end the style.
 */
export function styleText(name: string, text: string): string | undefined {
  return text.includes('}') ? undefined : `{${name}|${text}}`
}
