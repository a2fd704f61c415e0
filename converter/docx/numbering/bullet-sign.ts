import { showIcons } from '../../fonts/icons.ts'
import { missingWidth } from '../../fonts/solid-signs.ts'
import { isSymbolFont, symbolText } from '../../fonts/symbol-fonts.ts'
import type { NumberingLevel } from './numbering-level.ts'

/** The sign that stands before the items of a bulleted level, as Unicode has it. */
export function bulletText({ text, run }: NumberingLevel): string {
  const font = run.latinFont
  const bullet =
    font && isSymbolFont(font)
      ? symbolText(font, text)
      : symbolText('', showIcons(font ?? '', text))
  // In the private range of Unicode, a letter of an unknown font could mean any sign: a round bullet is shown instead.
  return /^[\uE000-\uF8FF]/.test(bullet) || bullet === '' ? '•' : bullet
}

/** See `missingWidth`. */
export function missingWidthOfBullet(level: NumberingLevel): number {
  if (level.format !== 'bullet' || level.picture !== undefined) return 0
  return missingWidth(level.run.latinFont, bulletText(level))
}
