export const toRadians = (degrees: number): number => (degrees * Math.PI) / 180

export const toDegrees = (radians: number): number => (radians * 180) / Math.PI

const positiveRemainder = (value: number, modulus: number) =>
  ((value % modulus) + modulus) % modulus

/** The same direction in [0, 360). */
export function ensureDeg(deg: number): number {
  return positiveRemainder(deg, 360)
}

/** The same shear in [−90, 90]. */
export function ensureSkew(skew: number): number {
  if (skew >= -90 && skew <= 90) return skew
  return positiveRemainder(skew + 90, 180) - 90
}
