/**
 * What opened a file of another format says of an equation in a text (`m:oMath`) that is as large there as one in a line
 * of its own. No file can have such a name: they end at a space.
 */
export const fullSize = 'full size'
