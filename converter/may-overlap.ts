/**
 * An attribute that our readers of other formats add to `wp:anchor`: the drawing stays at its place, even where it covers
 * another one. No file can have it, as names in XML hold no space.
 */
export const mayOverlap = 'may overlap'
