import { hexDigits } from '#common/hex-digits.ts'
import { solidFill } from '../../drawing/color/solid-fill.ts'
import { isOpenSymbolFont } from '../../fonts/symbol-fonts.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { emuOf, unitsPerPt } from '../deck-lengths.ts'
import type { CharacterFormat } from './character-format.ts'
import type { ParagraphFormat } from './paragraph-format.ts'

/** What formats refer to by number. */
export interface LookSource {
  readonly fonts: readonly string[]
  /** "rrggbb" */
  readonly colors: readonly string[]
}

/* What modern files call these, by the number that older ones have for them. */
const aligns = ['l', 'ctr', 'r', 'just', 'dist', 'thaiDist', 'justLow']
const tabTypes = ['l', 'ctr', 'r', 'dec']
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

const bulletKeys = [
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

interface ParagraphLook {
  /** what the paragraph, or the level of a list style, says itself */
  readonly own: ParagraphFormat
  /**
   * The same with all that it inherits. Where `own` changes only a part of a bullet or an indent, the rest comes from here, as
   * modern files have one value for what these have several for.
   */
  readonly whole: ParagraphFormat
  readonly level?: number
  /** `a:defRPr` of a list style */
  readonly characters?: XmlElement
}

/** `a:pPr`, or a level of a list style. */
export function paragraphElement(
  name: string,
  { own, whole, level, characters }: ParagraphLook,
  source: LookSource,
): XmlElement {
  const isIndented = own.left !== undefined || own.first !== undefined
  const { left = 0, first = 0 } = whole
  const hasBullet = bulletKeys.some(key => own[key] !== undefined)
  return makeElement(
    name,
    {
      lvl: level || undefined,
      algn: own.align === undefined ? undefined : (aligns[own.align] ?? 'l'),
      rtl: own.readsLeft === undefined ? undefined : Number(own.readsLeft),
      defTabSz: own.tabDistance && emuOf(own.tabDistance),
      ...(isIndented && { marL: emuOf(left), indent: emuOf(first - left) }),
    },
    [
      spacingElement('a:lnSpc', own.lineSpacing),
      spacingElement('a:spcBef', own.spaceBefore),
      spacingElement('a:spcAft', own.spaceAfter),
      ...(hasBullet ? bulletElements(whole, source) : []),
      own.tabs &&
        makeElement(
          'a:tabLst',
          {},
          own.tabs.map(({ at, type }) =>
            makeElement('a:tab', { pos: emuOf(at), algn: tabTypes[type] ?? 'l' }),
          ),
        ),
      characters,
    ],
  )
}

/** `value` is in percent of a line, or a length where it is below 0. */
function spacingElement(name: string, value: number | undefined): XmlElement | undefined {
  if (value === undefined) return undefined
  const spacing =
    value < 0
      ? makeElement('a:spcPts', { val: Math.round((-value * 100) / unitsPerPt) })
      : makeElement('a:spcPct', { val: value * 1000 })
  return makeElement(name, {}, [spacing])
}

/**
 * Open office programs write the codes that Wingdings has for their signs, and keep the name of their own font.
 * A dash and the like stand for themselves, as do a dot and an angle: Wingdings has clocks for them.
 */
const bulletFont = (font: string | undefined, sign: string): string | undefined =>
  isOpenSymbolFont(font) && /^[A-Za-z\xa0-\xb6\xc3-\xff]/.test(sign) ? 'Wingdings' : font

function bulletElements(format: ParagraphFormat, source: LookSource): XmlElement[] {
  if (!format.hasBullet) return [makeElement('a:buNone')]
  const { bulletColor, bulletSize = 100, numbering } = format
  const { bulletSign = '•' } = format
  const font = bulletFont(source.fonts[format.bulletFont ?? -1], bulletSign)
  const color = bulletColor === undefined ? undefined : textColor(bulletColor, source)
  const size =
    bulletSize < 0
      ? makeElement('a:buSzPts', { val: -bulletSize * 100 })
      : makeElement('a:buSzPct', { val: bulletSize * 1000 })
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

/** `a:rPr`, or another element with the same content. */
export function characterElement(
  name: string,
  format: CharacterFormat,
  source: LookSource,
  others: readonly (XmlElement | undefined)[] = [],
): XmlElement {
  const flag = (value: boolean | undefined) => (value === undefined ? undefined : Number(value))
  const face = (element: string, font: number | undefined) => {
    const typeface = font === undefined ? undefined : source.fonts[font]
    return typeface ? makeElement(element, { typeface }) : undefined
  }
  const color = format.color === undefined ? undefined : textColor(format.color, source)
  return makeElement(
    name,
    {
      sz: format.size === undefined ? undefined : format.size * 100,
      b: flag(format.bold),
      i: flag(format.italic),
      u: format.underline === undefined ? undefined : format.underline ? 'sng' : 'none',
      baseline: format.raise === undefined ? undefined : format.raise * 1000,
    },
    [
      color === undefined ? undefined : solidFill(color),
      face('a:latin', format.font),
      face('a:ea', format.eastAsianFont),
      face('a:sym', format.symbolFont),
      ...others,
    ],
  )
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
