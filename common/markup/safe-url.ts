import { parseUrl } from './parse-url.ts'

/*
 * Addresses from files and hosts are used only where their scheme can't run script in the page.
 * Relative addresses pass: they belong to the page's own site.
 */

const linkSchemes = new Set(['http:', 'https:', 'ftp:', 'sftp:', 'mailto:', 'tel:'])
const contentSchemes = new Set(['http:', 'https:', 'blob:'])
const downloadSchemes = new Set(['http:', 'https:', 'blob:', 'data:'])

/** Whether a link may point to `url`. */
export function isSafeLink(url: string): boolean {
  return hasScheme(url, linkSchemes)
}

/** The same for links that say themselves where they lead: a relative one would lead to the page's own site. */
export function isSafeFullLink(url: string): boolean {
  return /^[a-z][a-z\d+.-]*:/i.test(url) && isSafeLink(url)
}

/** Whether a window or frame may show `url`. */
export function isSafeContentUrl(url: string): boolean {
  return hasScheme(url, contentSchemes)
}

/** Whether `url` may be saved as a file. */
export function isSafeDownloadUrl(url: string): boolean {
  return hasScheme(url, downloadSchemes)
}

function hasScheme(url: string, schemes: ReadonlySet<string>): boolean {
  // The browser's own parser, because it skips the blanks and line breaks that can hide a scheme.
  // A relative address takes the scheme of the base.
  const parsed = parseUrl(url, 'https://page.invalid/')
  return parsed !== null && schemes.has(parsed.protocol)
}
