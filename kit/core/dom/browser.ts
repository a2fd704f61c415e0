/*
 * Tells browsers apart by their user agent string, once for the running one when the module loads,
 * and compares Safari's version with a given one.
 */
import { isServer } from '../build.ts'

/** What the name that a browser gives itself says about it. */
export function recognizeBrowser(userAgent: string) {
  const name = userAgent.toLowerCase()
  const isOpera = name.includes('opera')
  const isChrome = /\bchrome\b/.test(name)
  const isWebKit = name.includes('webkit')
  // Names overlap: Chrome's holds "Safari" too, and WebKit browsers say "like Gecko", so those
  // matches have to exclude the other browser.
  return {
    isOpera,
    isChrome,
    isWebKit,
    isSafari: name.includes('safari') && !isChrome,
    isIE: name.includes('msie') && !isOpera,
    isGecko: name.includes('gecko') && !isWebKit,
    isMac: /macintosh|mac os x/.test(name),
  }
}

/**
 * No flag matches "node", so on a server all of them are false.
 */
const ownName = isServer ? 'node' : navigator.userAgent

export const { isOpera, isChrome, isWebKit, isSafari, isIE, isGecko, isMac } =
  recognizeBrowser(ownName)

const comparisons: Readonly<Record<string, (version: number, other: number) => boolean>> = {
  '=': (version, other) => version === other,
  '>': (version, other) => version > other,
  '>=': (version, other) => version >= other,
  '<': (version, other) => version < other,
  '<=': (version, other) => version <= other,
}

/** False in every browser that doesn't name itself Safari, whatever is compared. */
export function isSafariAndVersionMatch(
  operator: string,
  version: number,
  userAgent: string = ownName,
): boolean {
  const ownVersion = /version\/([\d._]+).*safari/i.exec(userAgent)?.[1]
  // An unknown operator, even an inherited name such as "toString", finds no comparison and gives
  // false.
  const compare = Object.hasOwn(comparisons, operator) ? comparisons[operator] : undefined
  // 17.4.1 reads as 17.4
  return Boolean(ownVersion && compare?.(Number.parseFloat(ownVersion), version))
}
