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
