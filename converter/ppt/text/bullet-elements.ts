/*
 * Writes the bullet of a paragraph as its colour, size, font and sign, in the order that the
 * modern format demands. The format's flags decide whether the bullet has a look of its own or
 * follows the text, and a numbering takes precedence over a sign.
 */
import { isOpenSymbolFont } from '../../fonts/symbol-fonts.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { ParagraphFormat } from './paragraph-format.ts'
import { type LookSource, textColor } from './text-color.ts'

/**
 * The index is the scheme's number in the file, so the order must not change.
 */
const numberSchemes = [
  'alphaLcPeriod',
  'alphaUcPeriod',
  'arabicParenR',
  'arabicPeriod',
  'romanLcParenBoth',
  'romanLcParenR',
  'romanLcPeriod',
  'romanUcPeriod',
  'alphaLcParenBoth',
  'alphaLcParenR',
  'alphaUcParenBoth',
  'alphaUcParenR',
  'arabicParenBoth',
  'arabicPlain',
  'romanUcParenBoth',
  'romanUcParenR',
  'ea1ChsPlain',
  'ea1ChsPeriod',
  'circleNumDbPlain',
  'circleNumWdWhitePlain',
  'circleNumWdBlackPlain',
  'ea1ChtPlain',
  'ea1ChtPeriod',
  'arabic1Minus',
  'arabic2Minus',
  'hebrew2Minus',
  'ea1JpnKorPlain',
  'ea1JpnKorPeriod',
  'arabicDbPlain',
  'arabicDbPeriod',
]

export const bulletKeys = [
  'hasBullet',
  'hasBulletFont',
  'hasBulletColor',
  'hasBulletSize',
  'bulletSign',
  'bulletFont',
  'bulletColor',
  'bulletSize',
  'numbering',
] as const

/**
 * Open office programs write the codes that Wingdings has for their signs, and keep the name of their own font.
 * A dash and the like stand for themselves, as do a dot and an angle: Wingdings has clocks for them.
 */
const bulletFont = (font: string | undefined, sign: string): string | undefined =>
  isOpenSymbolFont(font) && /^[A-Za-z\xa0-\xb6\xc3-\xff]/.test(sign) ? 'Wingdings' : font

export function bulletElements(format: ParagraphFormat, source: LookSource): XmlElement[] {
  // A missing flag counts as no bullet.
  if (!format.hasBullet) return [makeElement('a:buNone')]
  const { bulletColor, bulletSize = 100, numbering } = format
  const { bulletSign = '•' } = format
  // Without a font number, -1 finds nothing in the list and the bullet follows the text's font.
  const font = bulletFont(source.fonts[format.bulletFont ?? -1], bulletSign)
  const color = bulletColor === undefined ? undefined : textColor(bulletColor, source)
  // Negative sizes are points, in hundredths: -18 gives 1800. Others are percentages, in
  // thousandths: 75 gives 75000.
  const size =
    bulletSize < 0
      ? makeElement('a:buSzPts', { val: -bulletSize * 100 })
      : makeElement('a:buSzPct', { val: bulletSize * 1000 })
  // A value alone is not enough: a colour whose flag is off is ignored, and a flag whose font
  // cannot be found falls back to the text's.
  return [
    format.hasBulletColor && color
      ? makeElement('a:buClr', {}, [makeElement('a:srgbClr', { val: color })])
      : makeElement('a:buClrTx'),
    format.hasBulletSize ? size : makeElement('a:buSzTx'),
    format.hasBulletFont && font
      ? makeElement('a:buFont', { typeface: font })
      : makeElement('a:buFontTx'),
    numbering
      ? makeElement('a:buAutoNum', {
          type: numberSchemes[numbering.scheme] ?? 'arabicPeriod',
          startAt: numbering.start,
        })
      : makeElement('a:buChar', { char: bulletSign }),
  ]
}
