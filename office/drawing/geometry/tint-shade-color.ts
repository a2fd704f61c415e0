import { clamp } from 'es-toolkit'
import { hexDigits } from '#common/hex-digits.ts'

/**
 * Above 1, the factor moves the colour towards white; below, towards black. What isn't #rrggbb (such
 * as "transparent") stays as it is.
 */
export function tintShadeColor(color: string, factor: number): string {
  const channels = /^#?([\da-f]{2})([\da-f]{2})([\da-f]{2})$/i.exec(color)?.slice(1)
  if (!channels) return color
  return `#${hexDigits(channels.map(channel => changeChannel(Number.parseInt(channel, 16), factor)))}`
}

function changeChannel(value: number, factor: number): number {
  const changed = factor > 1 ? value + (255 - value) * (factor - 1) : value * factor
  return clamp(Math.round(changed), 0, 255)
}
