import { listMaxLevel } from '#office/schema/lists/list-max-level.ts'

/** The id of the list in placeholders of masters and layouts. Its levels say how lists on slides look. */
export const holderListId = '_'

/** How many levels the list has: as many as every list. */
export const holderLevelCount = listMaxLevel
