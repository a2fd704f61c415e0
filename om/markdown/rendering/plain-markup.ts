/** Lines of an element. Fewer would make many elements, and more would make long ones. */
const linesTogether = /(?:[^\n]*\n){1,100}|[^\n]+$/g

const signs: Readonly<Record<string, string>> = { '&': '&amp;', '<': '&lt;' }

/** Shows a text as it is written. */
export function plainMarkup(text: string): string {
  const parts = text.match(linesTogether) ?? []
  return parts
    .map(part => part.replace(/[&<]/g, sign => signs[sign]!))
    .map(part => `<div style="white-space: pre-wrap">${part}</div>`)
    .join('')
}
