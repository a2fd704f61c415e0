import { showIcons } from '../../fonts/icons.ts'
import { solidSignOf } from '../../fonts/solid-signs.ts'
import { isSymbolFont, symbolText } from '../../fonts/symbol-fonts.ts'
import type { NumberingLevel } from './numbering-definitions.ts'

export function bulletText({ text, run }: NumberingLevel): string {
  const font = run.latinFont
  const bullet =
    font && isSymbolFont(font)
      ? symbolText(font, text)
      : symbolText('', showIcons(font ?? '', text))
  // A letter in the private range of an unknown font could mean any sign.
  return /^[\uE000-\uF8FF]/.test(bullet) || bullet === '' ? '•' : bullet
}

/** How much wider a bullet is for its author than the one that is drawn, as a share of its size. */
export function missingWidth(level: NumberingLevel): number {
  if (level.format !== 'bullet' || level.picture !== undefined) return 0
  const sign = solidSignOf(level.run.latinFont, bulletText(level))
  return sign ? sign.width * (sign.scale - 1) : 0
}
