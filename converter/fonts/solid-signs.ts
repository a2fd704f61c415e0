interface SolidSign {
  /** of the sign in usual fonts, a share of their size */
  readonly width: number
  /** how much wider it is in symbol fonts */
  readonly scale: number
}

/** Signs of symbol fonts that are larger than those of usual fonts, which stand in for them. */
export const solidSigns: ReadonlyMap<string, SolidSign> = new Map([
  ['•', { width: 0.27, scale: 1.33 }],
  ['▪', { width: 0.25, scale: 1.33 }],
  ['●', { width: 0.43, scale: 1.4 }],
  ['■', { width: 0.48, scale: 1.2 }],
])
