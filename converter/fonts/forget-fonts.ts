import { startNextFonts } from '#common/fonts/drawn-font.ts'
import { fileFonts } from '#common/fonts/file-fonts.ts'

let remove: (() => void) | undefined

/** `removeFaces` takes the fonts of the file that is read now back from the worker. */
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
