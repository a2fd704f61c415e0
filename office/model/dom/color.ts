import { colord, extend } from 'colord'
import namesPlugin from 'colord/plugins/names'

extend([namesPlugin])

export interface ColorOptions {
  /** accept hexadecimal colours alone, which is faster */
  readonly simple?: boolean
  /** with two digits of alpha or without; "hex" when absent */
  readonly format?: 'hex' | 'hexa'
  /** a colour that can't be seen is none */
  readonly disableTransparent?: boolean
}

/**
 * A CSS colour in lower-case hexadecimal digits, or "transparent"; null for what isn't a colour.
 */
export function normalizeColor(value: unknown, options: ColorOptions = {}): string | null {
  if (typeof value !== 'string' || !value) return null
  const transparent = options.disableTransparent ? null : 'transparent'
  if (value === 'transparent') return transparent

  const isBare = /^(?:[\da-f]{3}|[\da-f]{6}|[\da-f]{8})$/i.test(value)
  const color = (isBare ? `#${value}` : value).toLowerCase()
  const hexa = options.simple ? readHex(color) : readColor(color)
  if (!hexa || options.format === 'hexa') return hexa
  return hexa.endsWith('00') ? transparent : hexa.slice(0, 7)
}

function readHex(color: string): string | null {
  return /^#(?:[\da-f]{6}|[\da-f]{8})$/.test(color) ? color.padEnd(9, 'f') : null
}

function readColor(text: string): string | null {
  const color = colord(text)
  if (!color.isValid()) return null
  const alpha = Math.round(color.alpha() * 255)
  return color.alpha(1).toHex() + alpha.toString(16).padStart(2, '0')
}
