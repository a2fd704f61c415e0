/** The id of the list in placeholders of masters and layouts. Its levels say how lists on slides look. */
export const holderListId = '_'

/**
 * How many levels the list has: as many as every list, see `listMaxLevel`. That isn't imported, because the converter
 * needs this number, and would load all presets of lists with it.
 */
export const holderLevelCount = 9
