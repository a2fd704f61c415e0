/** How modern files name a text's direction, by the degrees that it is turned counter-clockwise. Other turns have no name. */
export const textDirections: ReadonlyMap<number, string> = new Map([
  [90, 'vert270'],
  [270, 'vert'],
])
