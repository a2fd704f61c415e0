/** The first line of a quote that stands out, alone or with its text in the next lines. */
const firstLine =
  /^<blockquote>\n<p([^>]*)>\[!(note|tip|important|warning|caution)\](?:<\/p>\n|(?:<br[^>]*>)?\n)/i

/** The quote as a note or a warning with a title, if it begins like one. */
export function markAlert(quote: string): string {
  const [opening, attributes, kind] = firstLine.exec(quote) ?? []
  if (!opening || !kind) return quote
  const word = kind.toLowerCase()
  const title = word.charAt(0).toUpperCase() + word.slice(1)
  const text = quote.slice(opening.length, quote.lastIndexOf('</blockquote>'))
  // `dir="auto"` goes by the first letter outside of `<bdi>`: the author's, not that of the English title.
  return [
    `<div class="markdown-alert markdown-alert-${word}" dir="auto">`,
    `<p class="markdown-alert-title"><bdi>${title}</bdi></p>`,
    `${opening.endsWith('</p>\n') ? '' : `<p${attributes}>`}${text}</div>\n`,
  ].join('\n')
}
