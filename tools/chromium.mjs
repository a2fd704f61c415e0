import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { chromium } from 'playwright'

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome']

/** Keeps a test browser from calling home, which on a closed network only costs time. */
export const quietChromiumFlags = [
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-sync',
  '--disable-quic',
  '--no-first-run',
]

/**
 * Where Chromium is: the setting OMVAR_CHROMIUM, then the PATH, then an installed one of
 * Playwright's. Undefined when there is none.
 * @returns {string | undefined}
 */
export function chromiumPath() {
  const setting = process.env.OMVAR_CHROMIUM
  if (setting) return setting
  for (const folder of (process.env.PATH ?? '').split(delimiter)) {
    for (const name of NAMES) {
      const path = join(folder, name)
      if (folder && existsSync(path)) return path
    }
  }
  const own = chromium.executablePath()
  return own && existsSync(own) ? own : undefined
}
