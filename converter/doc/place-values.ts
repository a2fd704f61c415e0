/** What the places of frames and tables count from, by number. */
export const verticalOrigins: readonly string[] = ['margin', 'page', 'text']
export const horizontalOrigins: readonly string[] = ['text', 'margin', 'page']

/** Lengths that stand for sides, across and down. */
export const sidesAcross: ReadonlyMap<number, string> = new Map([
  [-4, 'center'],
  [-8, 'right'],
  [-12, 'inside'],
  [-16, 'outside'],
])
export const sidesDown: ReadonlyMap<number, string> = new Map([
  [-4, 'top'],
  [-8, 'center'],
  [-12, 'bottom'],
  [-16, 'inside'],
  [-20, 'outside'],
])
