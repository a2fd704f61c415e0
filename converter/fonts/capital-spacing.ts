import { namedCssFont } from '#common/fonts/css-font.ts'
import { drawnFont, isStandIn } from '#common/fonts/drawn-font.ts'
import { findFont, fontKey } from '#common/fonts/font-table.ts'
import { measuringContext } from '#common/measuring-context.ts'
import type { NodeJson } from '../document-json.ts'
import { round } from '../round.ts'
import { markedSize } from './size-mark.ts'

/*
 * A font that stands in for another is as wide in usual texts. Its capitals may be much wider than those that the author
 * saw, and many titles are written in nothing else.
 */

const sample =
  'THE REPORT ON SAFETY THAT YOUR COMPANY HAD ASKED FOR. PLEASE LET US KNOW WHETHER IT WAS OF ANY HELP.'

/** Closer capitals look crammed. */
const closest = -0.035
/** Nobody sees less. */
const least = -0.01

const spacings = new Map<string, number>()

/** What to add between capitals in a stand-in for `font`, as a share of their size: never more than 0. */
export function capitalSpacing(font: string): number {
  const key = fontKey(font)
  let spacing = spacings.get(key)
  if (spacing === undefined) {
    const width = findFont(font)?.capitals
    if (!width || !isStandIn(font)) return 0
    const missing = width / 1000 - widthOfCapitals(drawnFont(font))
    spacing = missing < least ? Math.max(closest, missing) : 0
    spacings.set(key, spacing)
  }
  return spacing
}

/** The font of text that names none; its size is in pt. */
interface UsualFont {
  readonly family: string
  readonly size: number
}

/** Among other words, a name in closer capitals would stand out. */
export const isInCapitals = (text: string): boolean =>
  /[A-Z]{2}/.test(text) && !/\p{Ll}/u.test(text)

/** Sets the letters of a paragraph as close as those that its author saw, if it is in capitals. */
export function closeCapitals(content: readonly NodeJson[], usual: UsualFont): void {
  if (!isInCapitals(content.map(({ text = '' }) => text).join(''))) return
  for (const node of content) {
    const marks = node.marks ?? []
    const font = marks.find(({ _ }) => _ === 'font_family')?.value ?? usual.family
    const closer = capitalSpacing(String(font)) * (markedSize(marks) ?? usual.size)
    if (!node.text || !closer) continue
    const own = marks.find(({ _ }) => _ === 'letter_spacing')
    const value = round(Number(own?.value ?? 0) + closer)
    node.marks = [...marks.filter(mark => mark !== own), { _: 'letter_spacing', value }]
  }
}

/** Of one in a usual text, as a share of their size; 0 where nothing can be measured. */
export function widthOfCapitals(font: string): number {
  const context = measuringContext()
  if (!context) return 0
  context.font = namedCssFont(100, font)
  return context.measureText(sample).width / sample.length / 100
}
