import { existsSync } from 'node:fs'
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

/** Installs those that are missing, where that can be done unasked. */
export function ensureTestFonts() {
  const missing = fonts.filter(name => !existsSync(`/usr/share/doc/${name}`))
  if (missing.length > 0) installDebianPackages(missing)
}
