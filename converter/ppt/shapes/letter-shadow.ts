import { castShadow } from '../../art/shadow-element.ts'
import { brightnessOf } from '../../drawing/color/brightness.ts'
import { usualTextSize } from '../../drawing/usual-text-size.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { PageSource } from '../page-source.ts'
import type { StoredText } from '../text/stored-text.ts'
import { textColor } from '../text/text-color.ts'

/** EMU for each pt of the letters: above a far shadow, small ones would be unreadable. */
const shadowShare = 800
/** EMU: 3 pt */
const farthestShadow = 38_100
/** Brightness, from 0 to 1: below the first, letters are black, and from the second on they are light. */
const mostOfBlack = 0.1
const leastOfLight = 0.5

/** The shadow of a text, which is one for all of its letters: it has one if those that throw one fill more than half of it. */
export function letterShadow(
  { kind, characters, paragraphs }: StoredText,
  { styles, look: source }: Pick<PageSource, 'styles' | 'look'>,
): XmlElement | undefined {
  const usual = styles.formatAt(kind, paragraphs[0]?.level ?? 0).characters
  let startOfRun = 0
  /** The area of all letters, of those with a shadow, and of the light ones among these */
  let [all, shaded, light] = [0, 0, 0]
  let smallest = Number.POSITIVE_INFINITY
  let brightest = 0
  // A text that says nothing of its characters looks as usual throughout, however long it is.
  const runs = characters.length > 0 ? characters : [{ end: 1, format: {} }]
  for (const run of runs) {
    const { shadow, size = usualTextSize, color } = { ...usual, ...run.format }
    const area = (run.end - startOfRun) * size * size
    startOfRun = run.end
    all += area
    smallest = Math.min(smallest, size)
    if (!shadow) continue
    shaded += area
    const shown = color === undefined ? undefined : textColor(color, source)
    const brightness = brightnessOf(`#${shown ?? '000000'}`)
    brightest = Math.max(brightest, brightness)
    if (brightness >= leastOfLight) light += area
  }
  if (shaded * 2 <= all) return undefined
  const distance = Math.min(farthestShadow, Math.round(shadowShare * smallest))
  // Black letters would be hard to tell from a dark shadow, so theirs is light. Others have a dark one, which is half
  // transparent unless all of them are light.
  const isBlack = brightest < mostOfBlack
  return castShadow({
    right: distance,
    down: distance,
    blur: 0,
    color: isBlack ? 'c0c0c0' : '000000',
    opacity: isBlack || light === all ? 1 : 0.5,
  })
}
