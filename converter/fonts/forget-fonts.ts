import { startNextFonts } from '#common/fonts/drawn-font.ts'
import { fileFonts } from '#common/fonts/file-fonts.ts'

let remove: (() => void) | undefined

/** `removeFaces` removes the fonts that the present file brought along from this worker. */
export function keepUntilNextFile(removeFaces: () => void): void {
  remove = removeFaces
}

/** To be done before a worker reads its next file. */
export function forgetFonts(): void {
  remove?.()
  remove = undefined
  fileFonts.clear()
  startNextFonts()
}
