import { cssFamilies } from '#common/fonts/css-families.ts'
import { drawnFont } from '#common/fonts/drawn-font.ts'
import { escapeXml } from '#common/markup/escape-xml.ts'
import { measuringContext } from '#common/measuring-context.ts'
import type { Size } from '#common/size.ts'
import { lineBreaks } from '#common/text/code-points.ts'
import { usualFont } from '#common/text/engine-measures.ts'
import { getGraphemeSplitter } from '#common/text/graphemes.ts'
import { round } from '../../round.ts'
import type { WordArt } from '../figure.ts'
import { bendLetters } from './bend-letters.ts'
import type { LetterForm } from './letter-forms.ts'
import type { Letter, LetterLine } from './letter-line.ts'

/** px in which letters are measured */
const trialSize = 100
/** in sizes of the font */
const lineDistance = 1.2

/** The area that the strokes of a line of letters cover, in px at the trial size */
interface Ink {
  /** how far they reach to the left of where the text begins; negative where they begin behind that */
  readonly left: number
  readonly width: number
  readonly ascent: number
  readonly descent: number
}

/** The letters as SVG, as their form has them in a box of this size; undefined where they can't have it. */
export function setLetters(art: WordArt, box: Size): string | undefined {
  if (!(box.width > 0 && box.height > 0)) return undefined
  return art.form ? setBentLetters(art, art.form, box) : stretchLetters(art, box)
}

/** Letters that join, change places or stand on each other make no sense one by one. */
const entangled = /[\u0300-\u036f\u0590-\u10ff\u1700-\u1dff\ua800-\uabff\ufb1d-\ufdff\ufe70-\ufefc]/

/** the share of the room beside a shorter line that lies before it */
const shareBefore = { left: 0, right: 1 } as const

const linesOf = ({ words }: WordArt): string[] => words.split(lineBreaks).map(line => line.trim())

/** Draws each letter by itself, bent as the form has it. */
function setBentLetters(art: WordArt, form: LetterForm, box: Size): string | undefined {
  const context = measuringContext()
  if (!context || entangled.test(art.words)) return undefined
  context.font = canvasFontOf(art)
  const lines = linesOf(art)
    .filter(line => line !== '')
    .map(line => measureLetters(line, context))
  if (!lines.some(({ width, ascent, descent }) => width > 0 && ascent + descent > 0))
    return undefined
  const scale = art.ownSize && art.ownSize / trialSize
  const before = art.align && shareBefore[art.align]
  const sizes = { distance: lineDistance * trialSize, scale, before }
  return bendLetters(lines, form, box, sizes)
    .map(({ letter, matrix }) => {
      const [a, b, c, d, x, y] = matrix
      const grown = Math.sqrt(Math.abs(a * d - b * c)) || 1
      const pen = art.line ? ` stroke-width="${round(art.line.width / grown)}"` : ''
      const place = [a, b, c, d].map(value => value.toFixed(4)).join(' ')
      // The browser may draw it in another font than the one that was measured.
      return `<text transform="matrix(${place} ${round(x)} ${round(y)})" font-size="${trialSize}" textLength="${round(letter.width)}" lengthAdjust="spacingAndGlyphs"${pen}>${escapeXml(letter.text)}</text>`
    })
    .join('')
}

function measureLetters(line: string, context: OffscreenCanvasRenderingContext2D): LetterLine {
  const ink = context.measureText(line)
  const letters: Letter[] = []
  const splitter = getGraphemeSplitter()
  for (let at = 0, end = 0; at < line.length; at = end) {
    end = splitter.nextBreak(line, at)
    const text = line.slice(at, end)
    if (text.trim() === '') continue
    const { width } = context.measureText(text)
    // Kerning: some letters stand closer to their neighbours than both are wide.
    const left = context.measureText(line.slice(0, end)).width - width
    if (width > 0) letters.push({ text, left, width })
  }
  return {
    letters,
    width: ink.width,
    ascent: ink.actualBoundingBoxAscent,
    descent: ink.actualBoundingBoxDescent,
  }
}

/** The lines as SVG: the widest as wide as the box, and all together as high. */
function stretchLetters(art: WordArt, { width, height }: Size): string | undefined {
  const lines = linesOf(art)
  const inks = lines.map(line => measureInk(line, art))
  const widest = Math.max(...inks.map(ink => ink.width))
  const [first, last] = [inks[0]!, inks.at(-1)!]
  const tall = first.ascent + last.descent + (lines.length - 1) * lineDistance * trialSize
  if (!(widest > 0 && tall > 0)) return undefined
  const size = (trialSize * height) / tall
  const across = width / widest
  return lines
    .map((line, index) => {
      const ink = inks[index]!
      const x = (width - ink.width * across) / 2 + ink.left * across
      const y = (first.ascent / trialSize + index * lineDistance) * size
      const stretch = (across * trialSize) / size
      // Letters are only stretched sideways, and their outline with them, so it can't be right everywhere. With this pen, it
      // is off by the same factor at their sides as above and below.
      const pen = art.line ? ` stroke-width="${round(art.line.width / Math.sqrt(stretch))}"` : ''
      return `<text transform="matrix(${stretch.toFixed(4)} 0 0 1 ${round(x)} ${round(y)})" font-size="${round(size)}"${pen}>${escapeXml(line)}</text>`
    })
    .join('')
}

const canvasFontOf = ({ font = usualFont.family, isBold, isItalic }: WordArt) =>
  `${isItalic ? 'italic ' : ''}${isBold ? 'bold ' : ''}${trialSize}px ${cssFamilies(drawnFont(font))}`

/** px of usual letters at the trial size, where nothing can be measured */
const usualInk = { ascent: 72, descent: 21 } as const

function measureInk(line: string, art: WordArt): Ink {
  const context = measuringContext()
  if (!context || !line) {
    return { left: 0, width: (line.length * trialSize) / 2, ...usualInk }
  }
  context.font = canvasFontOf(art)
  const metrics = context.measureText(line)
  const { actualBoundingBoxLeft: left, actualBoundingBoxRight: right } = metrics
  const { actualBoundingBoxAscent: ascent, actualBoundingBoxDescent: descent } = metrics
  return { left, width: left + right, ascent, descent }
}
