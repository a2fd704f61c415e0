import { isSafeContentUrl } from '#common/markup/safe-url.ts'

/**
 * Shows content in a window of its own; null when the browser opens none. The new window can't reach
 * back to this page.
 */
export function openTab(content: Blob | string): Window | null {
  if (typeof content === 'string') return isSafeContentUrl(content) ? openWindow(content) : null
  const url = URL.createObjectURL(withHarmlessType(content))
  try {
    return openWindow(url)
  } finally {
    // Browsers take the content as soon as a window is sent to the address.
    URL.revokeObjectURL(url)
  }
}

function openWindow(url: string): Window | null {
  // Not by "noopener": the caller needs the window, to print it for instance.
  const opened = window.open(url, '_blank')
  if (opened) opened.opener = null
  return opened
}

/** A window on a Blob belongs to this page's origin, so whatever could run script there is saved instead. */
function withHarmlessType(content: Blob): Blob {
  if (isHarmless(content.type)) return content
  return content.slice(0, content.size, 'application/octet-stream')
}

function isHarmless(type: string): boolean {
  const name = type.split(';')[0]!.trim().toLowerCase()
  if (name === 'application/pdf') return true
  return /^(image|audio|video|text)\//.test(name) && !/(html|xml|xsl)$/.test(name)
}
