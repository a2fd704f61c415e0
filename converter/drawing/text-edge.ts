/** pt of the line around a letter: a wider one would cover the letters beside it. */
export const widestEdge = 20
