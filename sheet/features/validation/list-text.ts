/** What a piece of a list adds to its item, and whether the item ends with it. */
interface QuotedPiece {
  readonly text: string
  readonly isClosed: boolean
}

/** Reads a piece of text after an opening quote, up to the next separator. Doubled quotes are one. */
function readQuotedCsvPiece(piece: string): QuotedPiece {
  const end = /^(?:[^"]|"")*"(?!")/.exec(piece)?.[0].length
  const single = (text: string) => text.replaceAll('""', '"')
  if (end === undefined) return { text: single(piece), isClosed: false }
  return { text: single(piece.slice(0, end - 1)) + piece.slice(end), isClosed: true }
}

/** The items between the commas of a list. In quotes an item may have commas of its own. */
export function splitListText(list: string): string[] {
  const items: string[] = []
  let isOpen = false
  for (const piece of list.split(',')) {
    if (!isOpen && !piece.startsWith('"')) {
      items.push(piece)
      continue
    }
    const { text, isClosed } = readQuotedCsvPiece(isOpen ? piece : piece.slice(1))
    if (isOpen) items.push(`${items.pop()},${text}`)
    else items.push(text)
    isOpen = !isClosed
  }
  return items
}
