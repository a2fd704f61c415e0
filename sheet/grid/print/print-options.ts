export interface PrintOptions {
  /** Size of a page in px. Unless `fit` shrinks them, cells take as many px of it as on a screen at zoom 1. */
  readonly width: number
  readonly height: number
  /** With the lines between cells, unless the sheet hides them. */
  readonly showGrid: boolean
  /** Shrinks the cells to one page, or to its width or height alone. */
  readonly fit?: true | 'width' | 'height'
}
