import { fontKey } from '#common/fonts/font-table.ts'
import { cssFont, measuringContext } from '#common/measuring-context.ts'
import { drawnFont, isStandIn } from './drawn-font.ts'

/*
 * A font that stands in for another is as wide in usual texts. Its capitals may be much wider than those that the author
 * saw, and many titles are written in nothing else.
 */

/** Of a letter in English texts in capitals, in 1/1000 of the font's size, by `fontKey`. */
const widths: ReadonlyMap<string, number> = new Map([
  ['barlow', 526],
  ['bebasneue', 343],
  ['bookantiqua', 603],
  ['bookmanoldstyle', 629],
  ['calibri', 485],
  ['calibrilight', 485],
  ['cambria', 515],
  ['centurygothic', 552],
  ['franklingothicbook', 545],
  ['franklingothicmedium', 559],
  ['georgia', 594],
  ['lato', 564],
  ['librefranklin', 592],
  ['montserrat', 619],
  ['notosans', 560],
  ['opensans', 560],
  ['oswald', 430],
  ['palatinolinotype', 603],
  ['poppins', 547],
  ['raleway', 582],
  ['roboto', 552],
  ['segoeui', 539],
  ['tahoma', 550],
  ['trebuchetms', 528],
  ['verdana', 615],
])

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
  const width = widths.get(key)
  if (width === undefined || !isStandIn(font)) return 0
  let spacing = spacings.get(key)
  if (spacing === undefined) {
    const missing = width / 1000 - drawnWidth(drawnFont(font))
    spacing = missing < least ? Math.max(closest, missing) : 0
    spacings.set(key, spacing)
  }
  return spacing
}

function drawnWidth(font: string): number {
  const context = measuringContext()
  if (!context) return 0
  context.font = cssFont(100, font)
  return context.measureText(sample).width / sample.length / 100
}
