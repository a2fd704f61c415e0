/** pt of text in drawings and on slides that says nothing of its size */
export const usualTextSize = 18
