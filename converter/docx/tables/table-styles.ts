/*
 * Builds a table style when a table first asks for it and hands out that same object from then on,
 * so its text styles are shared too.
 */
import type { Theme } from '../../drawing/theme.ts'
import type { Palette } from '../styles/palette.ts'
import type { StyleSheet } from '../styles/style-sheet.ts'
import { TableStyle } from './table-style.ts'

/** The table styles in use, each read once. */
export class TableStyles {
  readonly #styles: StyleSheet
  readonly #palette: Palette
  readonly #theme: Theme
  readonly #read = new Map<string, TableStyle>()

  constructor(styles: StyleSheet, palette: Palette, theme: Theme) {
    this.#styles = styles
    this.#palette = palette
    this.#theme = theme
  }

  of(id: string | undefined): TableStyle {
    const style = this.#styles.find(id, 'table')
    // The id of the style found counts, not the one asked for, so ids that find nothing share one
    // entry.
    const key = style?.id ?? ''
    let read = this.#read.get(key)
    if (!read) {
      read = new TableStyle(style, this.#styles, this.#palette, this.#theme)
      this.#read.set(key, read)
    }
    return read
  }
}
