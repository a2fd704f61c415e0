import { pxFromPt } from '#common/css-units.ts'
import type { TabStopJson } from '../../document-json.ts'
import type { ColorSource } from '../../drawing/color/read-color.ts'
import { readFlag, readInteger, readPx, readShare } from '../../drawing/read-values.ts'
import { textAligns } from '../../drawing/text-aligns.ts'
import { childElement, childrenNamed, elements, type XmlElement } from '../../xml/xml-element.ts'
import { type BulletProperties, readBullet } from './bullets.ts'
import type { ReadTabStop } from './point-stops.ts'
import { type RunProperties, readRunProperties } from './run-properties.ts'

/** A length in px, or a share of a single line of the text. */
export type Spacing = { readonly px: number } | { readonly share: number }

/** How a paragraph looks, as far as one style or the paragraph itself says it. Lengths in px. */
export interface ParagraphProperties {
  /** from the box's side to the text */
  readonly left?: number
  readonly right?: number
  /** how much further in the first line begins */
  readonly first?: number
  readonly align?: 'left' | 'right' | 'center' | 'justify'
  /** Each line is as wide as its room, by gaps between its letters. */
  readonly spreadsLetters?: boolean
  /** Like justified text, but with gaps between all letters, not only between words. */
  readonly spreadsFullLines?: boolean
  /** East Asian points and commas may stand behind a line's end. */
  readonly hangsPoints?: boolean
  readonly readsLeft?: boolean
  readonly line?: Spacing
  /** what of a line is below the baseline, in sizes of the text; only OpenDocument texts bring it along */
  readonly foot?: number
  readonly before?: Spacing
  readonly after?: Spacing
  readonly tabs?: readonly ReadTabStop[]
  /** px from one default stop to the next; these follow `tabs` */
  readonly tabDistance?: number
  readonly bullet: BulletProperties
  readonly run: RunProperties
}

const tabTypes: ReadonlyMap<string, TabStopJson['type']> = new Map([
  ['r', 'right'],
  ['ctr', 'center'],
  ['dec', 'right'],
])

/** Reads `a:pPr` or a level of a list style, such as `a:lvl1pPr`. */
export function readParagraphProperties(
  element: XmlElement | undefined,
  source: ColorSource,
): ParagraphProperties {
  if (!element) return { bullet: {}, run: {} }
  const { marL, marR, indent, algn, hangingPunct, rtl, defTabSz, foot } = element.attributes
  const found: { -readonly [K in keyof ParagraphProperties]: ParagraphProperties[K] } = {
    bullet: readBullet(element, source),
    run: readRunProperties(childElement(element, 'a:defRPr'), source),
  }
  if (marL !== undefined) found.left = readPx(marL)
  if (marR !== undefined) found.right = readPx(marR)
  if (indent !== undefined) found.first = readPx(indent)
  const align = algn && textAligns.get(algn)
  if (align) {
    found.align = align
    found.spreadsLetters = algn === 'dist'
    found.spreadsFullLines = algn === 'thaiDist'
  }
  if (hangingPunct !== undefined) found.hangsPoints = readFlag(hangingPunct)
  if (rtl !== undefined) found.readsLeft = readFlag(rtl)
  if (foot !== undefined) found.foot = Math.min(1, Math.max(0, readInteger(foot) / 1000))
  const tabDistance = readPx(defTabSz)
  if (tabDistance > 0) found.tabDistance = tabDistance
  const line = readSpacing(element, 'a:lnSpc')
  const before = readSpacing(element, 'a:spcBef')
  const after = readSpacing(element, 'a:spcAft')
  if (line) found.line = line
  if (before) found.before = before
  if (after) found.after = after
  const tabs = childElement(element, 'a:tabLst')
  if (tabs) found.tabs = readTabs(tabs)
  return found
}

function readSpacing(parent: XmlElement, name: string): Spacing | undefined {
  const spacing = childElement(parent, name)
  const [value] = spacing ? elements(spacing) : []
  if (value?.name === 'a:spcPct') return { share: Math.max(0, readShare(value.attributes.val)) }
  if (value?.name !== 'a:spcPts') return undefined
  return { px: Math.max(0, pxFromPt(readInteger(value.attributes.val) / 100)) }
}

/** Hardly a paragraph has as many. */
const mostTabs = 50

const readTabs = (list: XmlElement): ReadTabStop[] =>
  childrenNamed(list, 'a:tab')
    .slice(0, mostTabs)
    .map(({ attributes }) => ({
      pos: readPx(attributes.pos),
      type: tabTypes.get(attributes.algn ?? '') ?? 'left',
      ...(attributes.algn === 'dec' && { isForPoints: true }),
    }))
    .sort((a, b) => a.pos - b.pos)

/** What the styles below say, changed by what the one above says. */
export function overlay(
  below: ParagraphProperties,
  above: ParagraphProperties,
): ParagraphProperties {
  return {
    ...below,
    ...above,
    bullet: { ...below.bullet, ...above.bullet },
    run: { ...below.run, ...above.run },
  }
}
