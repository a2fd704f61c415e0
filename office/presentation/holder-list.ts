/** The id of the list in placeholders of masters and layouts. Its levels say how lists on slides look. */
export const holderListId = '_'

/**
 * How many levels it has, as every list (`listMaxLevel`). Written out here for the converter, which needs none of the
 * presets beside that number.
 */
export const holderLevelCount = 9
