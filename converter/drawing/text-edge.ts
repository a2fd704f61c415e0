/** pt of the line around letters: a wider one would cover those beside them. */
export const widestEdge = 20
