import { hasMark } from '../has-mark.ts'
import { boxAround, type EquationBox, inkOf, line, type Stroke, textBox } from './equation-box.ts'
import { longArrow } from './long-arrows.ts'

/** Accents as signs that stand alone, by the combining characters that files have. */
const signs: ReadonlyMap<string, string> = new Map([
  ['\u0300', '`'],
  ['\u0301', '\u00b4'],
  ['\u0302', '\u02c6'],
  ['\u0303', '\u02dc'],
  ['\u0304', '\u00af'],
  ['\u0306', '\u02d8'],
  ['\u0307', '\u02d9'],
  ['\u0308', '\u00a8'],
  ['\u030a', '\u02da'],
  ['\u030c', '\u02c7'],
])

const withoutDots: ReadonlyMap<string, string> = new Map([
  ['i', '\u0131'],
  ['j', '\u0237'],
])

/** between a letter and its accent, in sizes of the letter */
const gap = 0.05
/** px to the right for each px up, in leaning letters */
const lean = 0.2
/** the height of accents over several letters, in terms of the text's size */
const wideHeight = 0.18

/**
 * A single letter with its accent; undefined for anything else. Both are placed here, as fonts have combining accents for
 * few Greek letters, and put those of italic letters too far to the side.
 */
export function letterWithAccent(
  { text, look }: EquationBox,
  accent: string,
): EquationBox | undefined {
  const sign = signs.get(accent)
  if (!sign || !text || !look || Array.from(text).length !== 1) return undefined
  const letter = withoutDots.get(text) ?? text
  const [below, above] = [inkOf(letter, look), inkOf(sign, look)]
  if (!below || !above) return undefined
  const isLeaning = hasMark(look.marks, 'em')
  const top = below.top + gap * look.size
  const middle = (below.left + below.right + (isLeaning ? lean * below.top : 0)) / 2
  const mark = textBox(sign, look)
  const signHeight = above.top - above.bottom
  const box = boxAround([
    { box: textBox(letter, look), x: 0, y: 0 },
    {
      box: { ...mark, width: 0, ascent: above.top, descent: 0 },
      x: middle - (above.left + above.right) / 2,
      y: above.bottom - top,
    },
  ])
  // What follows stands clear of a letter that leans over its own width.
  const width = Math.max(box.width, below.right)
  return { ...box, width, ascent: Math.max(box.ascent, top + signHeight) }
}

/** An accent over several letters, as wide as they are; undefined for signs that don't grow. */
export function wideAccent(sign: string, width: number, size: number): EquationBox | undefined {
  const height = wideHeight * size
  if (sign === '\u20d7') return longArrow('→', width, height)
  const strokes = outline(sign, width, height)
  return strokes && { width, ascent: height, descent: 0, strokes }
}

function outline(sign: string, width: number, height: number): Stroke[] | undefined {
  switch (sign) {
    case '\u0304':
    case '\u0305':
      return [line([0, 0], [width, 0])]
    case '\u0302':
      return [line([0, 0], [width / 2, -height], [width, 0])]
    case '\u0303': {
      const [left, right] = [width / 3, (2 * width) / 3]
      const points = [
        [0, 0],
        [left, -2 * height],
        [right, height],
        [width, -height],
      ] as const
      return [{ points, isCurved: true }]
    }
    default:
      return undefined
  }
}
