import { colord, extend } from 'colord'
import hwb from 'colord/plugins/hwb'
import names from 'colord/plugins/names'

extend([names, hwb])

/** Six hex digits in upper case, or null where nothing would be seen. */
export function cssColorToHex(text: string | null | undefined): string | null {
  if (!text) return null
  // The system's colour for texts, which office programs write in what they copy.
  if (text.toLowerCase() === 'windowtext') return '000000'
  const color = colord(text)
  if (!color.isValid() || color.alpha() === 0) return null
  return color.alpha(1).toHex().slice(1).toUpperCase()
}
