/*
 * Passes whole user agent strings to the three functions, so that no result depends on the
 * environment the tests run in. The other Chrome variants come from one base string, by appending
 * or replacing a part.
 */
import { expect, it } from 'vitest'
import { findBrowserName, isChromeItself, isSafariAndVersionMatch } from './browser.ts'

const safari = (version: string) =>
  `Mozilla/5.0 (Macintosh) AppleWebKit/605.1.15 (KHTML, like Gecko) Version/${version} Safari/605.1.15`
const chrome = 'Mozilla/5.0 (Linux; Android 14) AppleWebKit/537.36 Chrome/120.0 Safari/537.36'
const firefox = 'Mozilla/5.0 (X11; Linux x86_64; rv:120.0) Gecko/20100101 Firefox/120.0'

it('tells browsers apart that name each other', () => {
  // Chrome's agent names Safari as well, so it comes out right only while Chrome's sign is tried
  // first.
  const agents = [chrome, safari('17.0'), firefox, 'Opera/9.80', 'node', 'Node.js/22', 'x']
  const names = ['chrome', 'safari', 'firefox', 'opera', 'node', 'node', null]
  expect(agents.map(findBrowserName)).toEqual(names)
})

it.each([
  [chrome, true],
  [`${chrome} Edg/120.0`, false],
  [chrome.replace('Safari', 'Electron/28.0 Safari'), false],
  [safari('17.0'), false],
])('tells Chrome from what is built on it: %s', (userAgent, expected) => {
  expect(isChromeItself(userAgent)).toBe(expected)
})

// The browser's version is the left operand: "<" with 17 asks whether 16.4 < 17. Every object
// inherits `constructor`, so a plain lookup would find a function there, with a truthy result. The
// last row has a version and names Safari, but counts as Chrome.
it.each([
  ['<', 17, safari('16.4.1'), true],
  ['=', 16.4, safari('16.4.1'), true],
  ['<', 17, safari('17.0'), false],
  ['!=', 17, safari('16.4'), false],
  ['constructor', 17, safari('16.4'), false],
  ['>', 1, chrome.replace('Chrome', 'Version/4.0 Chrome'), false],
])('compares the version of Safari: %s %d', (operator, version, userAgent, expected) => {
  expect(isSafariAndVersionMatch(operator, version, userAgent)).toBe(expected)
})
