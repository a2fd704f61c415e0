/** Lists have levels 0 to 8. */
export const listMaxLevel = 9
