/**
 * What drawings of other formats say in `wp:anchor` that stay at their places, whatever else is there. No file can have
 * such a name: they end at a space.
 */
export const mayOverlap = 'may overlap'
