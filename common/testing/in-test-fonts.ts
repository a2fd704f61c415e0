import { inject, it } from 'vitest'

declare module 'vitest' {
  interface ProvidedContext {
    /** whether the browser sees the fonts of `tools/test-fonts.mjs` and no others */
    hasTestFonts: boolean
  }
}

/** A test whose result depends on the widths of letters. It is left out where the browser sees other fonts. */
export const itInTestFonts = it.runIf(inject('hasTestFonts'))
