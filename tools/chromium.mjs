import { existsSync } from 'node:fs'
import { createRequire } from 'node:module'
import { delimiter, join } from 'node:path'
import { installDebianPackages } from './debian-packages.mjs'

// The first has no windows, which saves half of the processor time.
const NAMES = [
  'chromium-headless-shell',
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'chrome',
]

/** Keeps a test browser from calling home, which on a closed network only costs time, and has it draw as people's do. */
export const quietChromiumFlags = [
  // A browser without windows gives scaled fonts letters of whole pixels otherwise, up to 5 % too wide or too narrow.
  '--font-render-hinting=none',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-sync',
  '--disable-quic',
  '--no-first-run',
]

/** Loads only when it is needed, as that takes longer than finding an installed browser. */
const loadPlaywright = () => createRequire(import.meta.url)('playwright')

/**
 * Where Chromium is: the setting OMVAR_CHROMIUM, then the PATH, then an installed one of
 * Playwright's. Undefined when there is none.
 */
export function chromiumPath() {
  const setting = process.env.OMVAR_CHROMIUM
  if (setting) return setting
  const folders = (process.env.PATH ?? '').split(delimiter)
  for (const name of NAMES) {
    for (const folder of folders) {
      const path = join(folder, name)
      if (folder && existsSync(path)) return path
    }
  }
  const own = loadPlaywright().chromium.executablePath()
  return own && existsSync(own) ? own : undefined
}

/** Starts a browser without windows. Whoever calls this has made sure by `ensureChromium` that there is one. */
export function launchChromium() {
  return loadPlaywright().chromium.launch({
    executablePath: chromiumPath(),
    args: quietChromiumFlags,
  })
}

/** Finds Chromium, on Debian as root installs it when there is none, or ends with how to get it. */
export function ensureChromium() {
  if (chromiumPath()) return
  installDebianPackages(['chromium-headless-shell', 'fonts-liberation'])
  if (chromiumPath()) return
  console.error(
    'Chromium was not found: install it (Debian: apt-get install chromium; elsewhere: npx playwright install chromium) or set OMVAR_CHROMIUM to its path.',
  )
  process.exit(1)
}
