/**
 * An attribute that our readers of other formats add to `a:spAutoFit`: the directions in which a box grows with its text.
 * Its stored size is then the smallest that it has. No file can have it, as names in XML hold no space.
 */
export const growingSides = 'growing sides'

export type GrowingSides = 'down' | 'across' | 'both'
