/** px between two pages where layout counts positions in the stack of pages. */
export const pageGap = 8

/** px that apps may leave free above and below a page. The engine itself doesn't. */
export const gapAround = { top: 12, bottom: 24 }
