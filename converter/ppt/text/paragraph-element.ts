import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { emuOf, unitsPerPt } from '../deck-lengths.ts'
import { bulletElements, bulletKeys } from './bullet-elements.ts'
import type { ParagraphFormat } from './paragraph-format.ts'
import type { LookSource } from './text-color.ts'

/** What modern files call these, by the number that older ones have for them. */
const aligns = ['l', 'ctr', 'r', 'just', 'dist', 'thaiDist', 'justLow']
const tabTypes = ['l', 'ctr', 'r', 'dec']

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
