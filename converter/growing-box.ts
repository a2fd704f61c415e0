/**
 * What opened a file of another format says in a box's `a:spAutoFit`: the stored size is the least that the box has, and
 * "down", "across" or "both" where it grows with its text. No file can have such a name: they end at a space.
 */
export const growingSides = 'growing sides'

export type GrowingSides = 'down' | 'across' | 'both'
