/** Sums and multiples of numbers like 0.1 drift in their last digits. */
export const withoutDrift = (value: number): number => Number(value.toPrecision(12))
