import { own } from './own.ts'

/** A page rendered ahead of time has no browser. */
const userAgent = typeof navigator === 'undefined' ? 'node' : navigator.userAgent

export type BrowserName = 'opera' | 'chrome' | 'safari' | 'firefox' | 'node'

/** Most browsers name others as well, so the order counts. */
const signs: readonly (readonly [RegExp, BrowserName])[] = [
  [/opera/i, 'opera'],
  [/chrome/i, 'chrome'],
  [/safari/i, 'safari'],
  [/gecko\/\d/i, 'firefox'],
  [/^node/i, 'node'],
]

export function findBrowserName(agent: string): BrowserName | null {
  return signs.find(([sign]) => sign.test(agent))?.[1] ?? null
}

/** The family: a browser built on another one counts as that one. */
export const browserName = findBrowserName(userAgent)

export const isOpera = browserName === 'opera'
export const isChrome = browserName === 'chrome'
/** By the engine, unlike `browserName`, which goes by names and has none for the web views of iPhones. */
export const isSafari = isOfApple()
export const isGecko = browserName === 'firefox'

// Components of apps may ask these two; nothing here does. Chrome names WebKit as well.
export const isWebKit = /webkit/i.test(userAgent)
export const isIE = /msie/i.test(userAgent) && !isOpera

/** Also on iPads, which name themselves Macs by default. */
export const isMac = /macintosh|mac os x/i.test(userAgent)

/**
 * Whether the engine is Safari's. All browsers and web views of iPhones have it, most of them under the name of their app, but
 * with the same maker.
 */
function isOfApple(): boolean {
  return typeof navigator !== 'undefined' && /^apple/i.test(navigator.vendor)
}

/**
 * Whether this is Chrome, and no other browser or app that is built on it and therefore names it, too. Such apps may lack
 * what Chrome has beside its pages, such as a viewer of PDF files. Today's Opera has all of that, and counts as Chrome.
 */
export function isChromeItself(agent: string = userAgent): boolean {
  const others =
    /\b(?:edg|electron|micromessenger|qqbrowser|samsungbrowser|vivaldi|whale|yabrowser)/i
  return findBrowserName(agent) === 'chrome' && !others.test(agent)
}

/** Phones and tablets. Of all that name themselves Macs, only iPads have a touch screen. */
export const isMobileDevice =
  /android|mobi|iphone|ipad|ipod|tablet(?! pc)/i.test(userAgent) ||
  (isMac && navigator.maxTouchPoints > 1)

const comparisons: Readonly<Record<string, (version: number, other: number) => boolean>> = {
  '=': (version, other) => version === other,
  '>': (version, other) => version > other,
  '>=': (version, other) => version >= other,
  '<': (version, other) => version < other,
  '<=': (version, other) => version <= other,
}

/**
 * False in all other browsers, whatever is compared. Web views of Android name a version and Safari, too. Kept for components of
 * apps, as nothing here asks it.
 */
export function isSafariAndVersionMatch(
  operator: string,
  version: number,
  agent: string = userAgent,
): boolean {
  if (findBrowserName(agent) !== 'safari') return false
  const ownVersion = /version\/([\d._]+).*safari/i.exec(agent)?.[1]
  const compare = own(comparisons, operator)
  // 17.4.1 reads as 17.4
  return Boolean(ownVersion && compare?.(Number.parseFloat(ownVersion), version))
}
