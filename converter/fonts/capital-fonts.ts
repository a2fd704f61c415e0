import { namedCssFont } from '#common/fonts/css-font.ts'
import { drawnFont, isStandIn } from '#common/fonts/drawn-font.ts'
import { fontNameKey } from '#common/fonts/font-names.ts'
import { findFont, fontKey } from '#common/fonts/font-table.ts'
import { measuringContext } from '#common/measuring-context.ts'

/** A font whose small letters are capitals, too. Where another one stands in for it, the text has to say so. */
export interface CapitalFont {
  /** "small" where those in the place of small letters are lower */
  readonly capitals: 'all' | 'small'
  /** the share of their size at which letters of the stand-in are about as wide as those that the author saw */
  readonly share: number
}

const keysOf = (names: string): ReadonlySet<string> => new Set(names.split(', ').map(fontNameKey))

/** Fonts whose small letters are capitals as high as the others. */
const equal = keysOf(
  'bangers, bebas neue, bungee, bungee inline, bungee outline, bungee shade, castellar, felix titling, goudy stout, luckiest guy, monoton, perpetua titling mt, rubik mono one, showcard gothic, six caps, stencil',
)
/** Fonts whose small letters are lower capitals. */
const lower = keysOf(
  'algerian, cinzel, cinzel decorative, copperplate gothic bold, copperplate gothic light, engravers mt, julius sans one',
)
/** Names end in "SC" for small capitals, but those of these makers do for Simplified Chinese. */
const isNamedSmall = /^(?!noto|source|wdxl).*sc$/

const otherLetters = /(?!\p{Script=Latin})\p{Lo}/u

/** Whether a text has letters without capitals, such as Chinese ones: they are in another font, and keep their size. */
export const hasOtherLetters = (text: string): boolean => otherLetters.test(text)

/** how wide usual texts are in small capitals, as a share of their width in high ones */
const widthOfSmall = 0.83
/** Smaller letters would look like another kind of text. */
const leastShare = 0.75

const known = new Map<string, CapitalFont>()

/** Undefined for a font with small letters, and for one that this device has. */
export function capitalFont(name: string): CapitalFont | undefined {
  const key = fontKey(name)
  const capitals = kindOf(key)
  const figures = capitals && findFont(name)
  if (!figures || !isStandIn(name)) return undefined
  let font = known.get(key)
  if (!font) {
    // of a usual letter that is neither bold nor italic, as a share of its size
    const width = figures.widths[0]! / 1000
    const drawn = widthOfCapitals(drawnFont(name)) * (capitals === 'all' ? 1 : widthOfSmall)
    const fitting = drawn ? width / drawn : 1
    font = { capitals, share: Math.min(1, Math.max(leastShare, fitting)) }
    known.set(key, font)
  }
  return font
}

function kindOf(key: string): CapitalFont['capitals'] | undefined {
  if (equal.has(key)) return 'all'
  return lower.has(key) || isNamedSmall.test(key) ? 'small' : undefined
}

const sample =
  'THE REPORT ON SAFETY THAT YOUR COMPANY HAD ASKED FOR. PLEASE LET US KNOW WHETHER IT WAS OF ANY HELP.'

/** Of one in a usual text, as a share of their size; 0 where nothing can be measured. */
function widthOfCapitals(font: string): number {
  const context = measuringContext()
  if (!context) return 0
  context.font = namedCssFont(100, font)
  return context.measureText(sample).width / sample.length / 100
}
