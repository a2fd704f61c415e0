/*
 * Converts between degrees and radians and brings turns and shears back into their ranges.
 */
import { positiveModulo } from '#common/positive-modulo.ts'

export const DEG_TO_RAD = Math.PI / 180
export const RAD_TO_DEG = 180 / Math.PI

export const toRadians = (degrees: number): number => degrees * DEG_TO_RAD

export const toDegrees = (radians: number): number => radians * RAD_TO_DEG

/** The same direction in [0, 360). */
export function ensureDeg(deg: number): number {
  return positiveModulo(deg, 360)
}

/** The same shear in [−90, 90]. */
export function ensureSkew(skew: number): number {
  // Without this return 90 would become −90, since 180 modulo 180 is 0.
  if (skew >= -90 && skew <= 90) return skew
  return positiveModulo(skew + 90, 180) - 90
}
