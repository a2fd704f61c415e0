/**
 * Finds out from the user agent which browser runs the code. The first sign that fits wins, and
 * the result is worked out once, when the module is loaded.
 */
export type BrowserName = 'opera' | 'chrome' | 'safari' | 'firefox' | 'node'

/** Chrome names Safari as well, so the order counts. */
const signs: readonly (readonly [RegExp, BrowserName])[] = [
  [/opera/i, 'opera'],
  [/chrome/i, 'chrome'],
  [/safari/i, 'safari'],
  [/gecko\/\d/i, 'firefox'],
]

export function findBrowserName(userAgent: string): BrowserName | null {
  // Null when no sign fits.
  return signs.find(([sign]) => sign.test(userAgent))?.[1] ?? null
}

export const browserName: BrowserName | null =
  typeof navigator === 'undefined' ? 'node' : findBrowserName(navigator.userAgent)

export const isSafari = browserName === 'safari'
