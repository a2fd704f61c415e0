import { hexDigits } from '#common/hex-digits.ts'

/** What formats refer to by number. */
export interface LookSource {
  readonly fonts: readonly string[]
  /** "rrggbb" */
  readonly colors: readonly string[]
}

const plainColor = 0xfe

/**
 * "rrggbb" of a colour as texts store it. If its uppermost byte is `plainColor`, the others are blue, green and red. Any
 * other uppermost byte is a number in the colour scheme.
 */
export function textColor(value: number, { colors }: LookSource): string | undefined {
  const kind = value >>> 24
  if (kind !== plainColor) return colors[kind]
  return hexDigits([value & 255, (value >> 8) & 255, (value >> 16) & 255])
}
