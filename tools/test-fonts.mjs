import { existsSync } from 'node:fs'
import { resolve } from 'node:path'
import { installDebianPackages } from './debian-packages.mjs'

/** What stands in for the fonts of office programs, and has letters of every script: tests measure texts in them. */
const fonts = [
  'fonts-liberation',
  'fonts-crosextra-caladea',
  'fonts-crosextra-carlito',
  'fonts-noto-core',
  'fonts-noto-cjk',
  'fonts-droid-fallback',
]

const missingFonts = () => fonts.filter(name => !existsSync(`/usr/share/doc/${name}`))

/** Installs those that are missing, where that can be done unasked. */
export function ensureTestFonts() {
  const missing = missingFonts()
  if (missing.length > 0) installDebianPackages(missing)
}

/**
 * The settings that have a browser see these fonts and no others, so that what tests measure doesn't depend on what else a
 * machine has. Undefined where some are missing, or lie elsewhere than on Debian.
 */
export const findTestFontsAlone = () =>
  missingFonts().length === 0 ? resolve(import.meta.dirname, 'test-fonts.conf') : undefined
