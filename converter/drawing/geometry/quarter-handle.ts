/** The share of the radius at which a Bézier curve's handles make a quarter of a circle. */
export const quarterHandle = 0.5523
