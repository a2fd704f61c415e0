import { isSafeFullLink } from '#common/markup/safe-url.ts'

/** The address that a link in a file leads to. Undefined for one that only its author's computer knows, or that could run script. */
export function linkAddress(text: string): string | undefined {
  const address = text.trim().replace(/^www\./i, 'http://$&')
  // Without a scheme it names a file beside the document.
  return isSafeFullLink(address) ? address : undefined
}
