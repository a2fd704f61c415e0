/**
 * An attribute that our readers of other formats add to `wps:txbx`: the name of the box in which the text goes on. No file
 * can have it, as names in XML hold no space.
 */
export const nextBox = 'next box'
