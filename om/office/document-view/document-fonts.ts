import type { FileFontFace } from '#common/fonts/file-fonts.ts'

/** The fonts that the shown document brings along. */
export class DocumentFonts {
  #remove: (() => void) | undefined

  /** To be done before text is measured. The top of the same document may have brought them already. */
  async take(fonts: readonly FileFontFace[], isWanted: () => boolean): Promise<void> {
    if (this.#remove) return
    const { loadFileFonts } = await import('#common/fonts/load-file-fonts.ts')
    const { remove } = await loadFileFonts(fonts)
    if (isWanted()) this.#remove = remove
    else remove()
  }

  remove(): void {
    this.#remove?.()
    this.#remove = undefined
  }
}
