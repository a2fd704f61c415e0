/*
 * Builds up a border word by word and then writes it as an element. `changeBorder` returns a
 * changed copy, or undefined for a word that isn't about borders, so that its caller can tell
 * whether the word was used. `makeBorder` fills in what no word gave.
 */
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'

export interface Border {
  /** as modern files name it */
  readonly style?: string
  /** 1/20 pt */
  readonly width?: number
  /** by its number in the colour table */
  readonly color?: number
  /** 1/20 pt to the text */
  readonly space?: number
}

const styles: ReadonlyMap<string, string> = new Map([
  ['brdrs', 'single'],
  ['brdrth', 'thick'],
  ['brdrdb', 'double'],
  ['brdrdot', 'dotted'],
  ['brdrdash', 'dashed'],
  ['brdrdashsm', 'dashSmallGap'],
  ['brdrdashd', 'dotDash'],
  ['brdrdashdd', 'dotDotDash'],
  ['brdrdashdotstr', 'dashDotStroked'],
  ['brdrhair', 'single'],
  ['brdrsh', 'single'],
  ['brdrwavy', 'wave'],
  ['brdrwavydb', 'doubleWave'],
  ['brdrtriple', 'triple'],
  ['brdremboss', 'threeDEmboss'],
  ['brdrengrave', 'threeDEngrave'],
  ['brdroutset', 'outset'],
  ['brdrinset', 'inset'],
  ['brdrnone', 'nil'],
  ['brdrnil', 'nil'],
])

/** Undefined where the word says nothing of borders. */
export function changeBorder(border: Border, word: string, value = 0): Border | undefined {
  // A later style word replaces an earlier one, while width, colour and space stay.
  const style = styles.get(word) ?? unevenLines(word)
  if (style) return { ...border, style }
  if (word === 'brdrw') return { ...border, width: value }
  if (word === 'brdrcf') return { ...border, color: value }
  if (word === 'brsp') return { ...border, space: value }
  return undefined
}

const gaps: ReadonlyMap<string, string> = new Map([
  ['s', 'Small'],
  ['m', 'Medium'],
  ['l', 'Large'],
])

/** Two or three lines of different widths: "brdrtnthsg" */
function unevenLines(word: string): string | undefined {
  const [, lines = '', size = ''] = /^brdr((?:tn|th){2,3})([sml])g$/.exec(word) ?? []
  const gap = gaps.get(size)
  if (!gap) return undefined
  // The capital in "Thin" keeps the second replacement from touching it: "brdrtnthsg" gives
  // "ThinThick", then "thinThickSmallGap".
  const name = lines.replaceAll('tn', 'Thin').replaceAll('th', 'Thick')
  return `t${name.slice(1)}${gap}Gap`
}

/**
 * Without a style the border is "nil", even if it has a width. A width of 10 becomes 4 eighths of
 * a point, a space of 40 becomes 2 points, and a colour that the table lacks becomes "auto".
 */
export function makeBorder(
  name: string,
  { style = 'nil', width = 10, color = 0, space }: Border,
  colors: readonly (string | undefined)[],
): XmlElement {
  return makeElement(name, {
    'w:val': style,
    // in 1/8 pt
    'w:sz': Math.round((width * 8) / 20),
    'w:color': colors[color] ?? 'auto',
    'w:space': space === undefined ? undefined : Math.round(space / 20),
  })
}
