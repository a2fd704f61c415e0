import { escapeHtml } from '#common/markup/html-escape.ts'

/** Shows a text as it stands, blanks included, where markup is expected. */
export function htmlEncode(text: string): string
export function htmlEncode<Missing extends null | undefined>(text: Missing): Missing
export function htmlEncode(text: string | null | undefined) {
  if (!text) return text
  // Apps without types may pass a number.
  return escapeHtml(String(text)).replace(/\s/g, '&nbsp;')
}

/** Only knows what `htmlEncode` writes. */
export function htmlDecode(text: string): string
export function htmlDecode<Missing extends null | undefined>(text: Missing): Missing
export function htmlDecode(text: string | null | undefined) {
  if (!text) return text
  return (
    String(text)
      .replaceAll('&gt;', '>')
      .replaceAll('&lt;', '<')
      .replaceAll('&quot;', '"')
      .replaceAll('&nbsp;', ' ')
      // Last, or a text that names one of the others would be decoded twice.
      .replaceAll('&amp;', '&')
  )
}

/** The text of some markup. In the parser's own document nothing loads and no script runs. */
export function html2Text(markup: string): string {
  return new DOMParser().parseFromString(markup, 'text/html').documentElement.textContent ?? ''
}

/**
 * Keeps the characters that an element id may hold. A leading digit or sign goes, with all that follows
 * it up to the first letter.
 */
export function domifyId(text: string): string {
  return text.replace(/^[\d\-_:.][^a-z]*|[^a-z\d\-_:.]/gi, '')
}
