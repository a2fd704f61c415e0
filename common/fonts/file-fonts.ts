/** How a font is drawn that the open file brings along. */
export interface FileFont {
  /** No other file's fonts have it, and no device's. */
  readonly family: string
  /** of a line above and below the baseline, in 1/1000 of the font's size */
  readonly ascent: number
  readonly descent: number
  /** the font that its author saw instead, where theirs was missing */
  readonly seen?: string
}

/**
 * Of the file that this worker reads, by the names in lower case that its texts have for them. Whoever reads the next file
 * empties it.
 */
export const fileFonts = new Map<string, FileFont>()

/** One cut of such a font, on its way to the page. */
export interface FileFontFace {
  readonly family: string
  /** what the file's texts call it */
  readonly name: string
  readonly weight: 'normal' | 'bold'
  readonly style: 'normal' | 'italic'
  /** the font itself, as a data URL */
  readonly data: string
}
