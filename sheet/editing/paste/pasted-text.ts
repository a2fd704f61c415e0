/** Replaces line breaks of the markup by blanks, as browsers show them. */
export function joinSourceLines(text: string): string {
  if (!text.includes('\n')) return text
  const lines = text.split('\n')
  const last = lines.length - 1
  return lines
    .map((line, at) => {
      const start = at === 0 ? line : line.trimStart()
      return at === last ? start : start.trimEnd()
    })
    .join(' ')
}

/** The text of an element with its lines as they show */
export function readShownText(element: Element): string {
  // The blank is what is left of a line break in the markup behind a `<br>`.
  return readLines(element).replaceAll('\n ', '\n').trim()
}

function readLines(node: Node): string {
  if (node.nodeType === Node.TEXT_NODE) return joinSourceLines(node.textContent ?? '')
  if (node.nodeName === 'BR') return '\n'
  const text = Array.from(node.childNodes, readLines).join('')
  return node.nodeName === 'P' ? `${text}\n` : text
}
