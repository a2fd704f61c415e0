/** px between two pages where layout counts positions in the stack of pages. */
export const PAGE_GAP = 8

/** px between two pages on the screen. */
export const SHOWN_PAGE_GAP = 20
