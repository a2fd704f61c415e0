/**
 * Carries out one record of a drawing. One that is cut short or names what isn't there throws a RangeError, and doesn't spoil the
 * others. All other errors end the drawing, such as that it grew too large.
 */
export function skipDamage(carryOut: () => void): void {
  try {
    carryOut()
  } catch (error) {
    if (!(error instanceof RangeError)) throw error
  }
}
