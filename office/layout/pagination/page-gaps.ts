/** px between two pages where layout counts positions in the stack of pages. */
export const pageGap = 8

/** px between two pages on the screen. */
export const shownPageGap = 20
