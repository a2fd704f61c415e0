/** px at zoom 1. Wider lines are hard to follow. */
export const widestLine = 960
