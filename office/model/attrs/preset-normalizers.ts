/** Gives the value to store, or nothing when the value isn't acceptable. */
export type AttrNormalizer = (value: unknown) => unknown

const numberThat =
  (accepts: (value: number) => boolean): AttrNormalizer =>
  value =>
    typeof value === 'number' && Number.isFinite(value) && accepts(value) ? value : undefined

/** Values of another kind are refused, not converted: files hold plain JSON numbers and booleans. */
export const presetNormalizers: ReadonlyMap<string, AttrNormalizer> = new Map([
  ['number', numberThat(() => true)],
  ['integer', numberThat(Number.isInteger)],
  ['positiveNumber', numberThat(value => value > 0)],
  ['nonNegativeNumber', numberThat(value => value >= 0)],
  ['betweenZeroOneNumber', numberThat(value => value >= 0 && value <= 1)],
  ['boolean', value => (typeof value === 'boolean' ? value : undefined)],
  ['string', value => (typeof value === 'string' ? value : undefined)],
])
