import { isSafeFullLink } from '#common/markup/safe-url.ts'

/** Begins the address of a place in the workbook, before the sheet's id. */
export const sheetLinkPrefix = '#tid='

/** Begins the address of a file on the drive that workbooks come from. */
export const driveLinkPrefix = '#dlink='

/** Whether the app around the workbook opens it: a place in the workbook, or a file on the drive. */
export function isAppLink(location: string): boolean {
  return location.startsWith(sheetLinkPrefix) || location.startsWith(driveLinkPrefix)
}

/**
 * Whatever a file says, a click may open only the web, a mail program, a phone or a place in the
 * workbook. A location that is none of these stays a text.
 */
export function toSafeHref(location: string): string {
  if (isAppLink(location)) return location
  return isSafeFullLink(location) ? location : ''
}
