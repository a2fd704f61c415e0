import { logger } from '../core/logger.ts'

/** Where a link leads: to the web, into the document, or to a file on the drive that documents come from. */
export const linkTypes = { external: 0, local: 1, drive: 2 } as const
export type LinkType = (typeof linkTypes)[keyof typeof linkTypes]

export const localLinkPrefix = '#'
export const driveLinkPrefix = '#dlink='

export function findLinkType(value: string): LinkType {
  if (value.startsWith(driveLinkPrefix)) return linkTypes.drive
  return value.startsWith(localLinkPrefix) ? linkTypes.local : linkTypes.external
}

/** An address, or a function that is asked for it on every use. */
export type UrlOption = string | (() => string)

/** Without the slash at the end, so that paths can follow. */
export function urlSupplier(option: UrlOption = ''): () => string {
  if (typeof option === 'function') return () => trimTrailingSlash(option())
  const url = trimTrailingSlash(option)
  return () => url
}

function trimTrailingSlash(url: string): string {
  return url.endsWith('/') ? url.slice(0, -1) : url
}

/** Other pages open beside this one, which they can't reach. */
export function setLinkTarget(anchor: HTMLAnchorElement, href: string): void {
  anchor.setAttribute('href', href)
  if (href.startsWith(localLinkPrefix)) {
    anchor.removeAttribute('target')
    anchor.removeAttribute('rel')
    return
  }
  anchor.target = '_blank'
  anchor.rel = 'noreferrer noopener'
}

let opener: HTMLAnchorElement | undefined

/** Goes to an address, made safe before, as if somebody had clicked on a link. False when it can't. */
export function openLinkByAnchor(href: string): boolean {
  opener ??= document.createElement('a')
  try {
    setLinkTarget(opener, href)
    opener.click()
    return true
  } catch (error) {
    logger.error(`failed to open link: ${href}`, error)
    return false
  }
}
