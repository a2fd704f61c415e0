import { isSafeDownloadUrl } from '#common/markup/safe-url.ts'

/** ms; some browsers start reading a saved Blob only after their save dialog closes. */
const saveTime = 60_000

/** Saves a Blob, or what a URL leads to, as a file. False when the URL isn't one to save. */
export function saveFile(content: Blob | string, name: string): boolean {
  if (typeof content !== 'string') {
    const url = URL.createObjectURL(content)
    setTimeout(() => URL.revokeObjectURL(url), saveTime)
    clickDownloadLink(url, name)
    return true
  }
  if (!isSafeDownloadUrl(content)) return false
  clickDownloadLink(content, name)
  return true
}

function clickDownloadLink(url: string, name: string): void {
  const link = document.createElement('a')
  link.href = url
  link.download = name
  // Browsers ignore `download` for other sites and open the file: not in place of this page.
  if (/^https?:$/.test(link.protocol) && link.origin !== location.origin) link.target = '_blank'
  link.click()
}
