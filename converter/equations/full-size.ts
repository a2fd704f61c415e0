/**
 * An attribute of an equation in a line of text (`m:oMath`) that is drawn as large as one in a line of its own. Only
 * our readers of other formats write it: no file can have it, as names in XML have no spaces.
 */
export const fullSize = 'full size'
