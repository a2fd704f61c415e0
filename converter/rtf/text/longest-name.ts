/** Letters. No font or style has as many, and their names are looked at for each piece of text. */
export const longestName = 200
