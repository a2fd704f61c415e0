/** The list of a master's or layout's holder, whose levels are what lists of slides look like. */
export const holderListId = '_'

/** How many levels it has. */
export const holderLevelCount = 9
