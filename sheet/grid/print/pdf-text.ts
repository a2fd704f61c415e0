import bidiFactory, { type Bidi } from 'bidi-js'
import { getCharClassRanges } from '#common/text/characters/char-classes.ts'
import { type CellFont, toCanvasFont } from '#office/text/cells/cell-fonts.ts'
import { TextBlock, TextFragment, TextLine } from '#office/text/cells/text-block.ts'
import { getVisualFragments } from '../../paint/visual-fragments.ts'
import { shapeArabic } from './arabic-shaping.ts'

/** The fonts that a PDF brings, by the letters for which each is there */
const families = [
  ['c', getCharClassRanges('cjk', 'symbol', 'symbolCjk')],
  ['j', getCharClassRanges('kana')],
  ['k', getCharClassRanges('hangui')],
  ['arabic', getCharClassRanges('arabic')],
  ['thai', getCharClassRanges('thai')],
] as const
const usualFamily = 'roboto'
/** The first Arabic letter. All letters before it are left to the usual font. */
const firstOther = 0x600
/** Currency signs that the usual font has, though they stand among the symbols */
const usualSigns = new Set('₣₤₦₧₨₩₪₫€₱₹₺₼₽')

let bidi: Bidi | undefined

function findFamily(letter: string): string {
  const code = letter.codePointAt(0)!
  if (code < firstOther || usualSigns.has(letter)) return usualFamily
  const isAmong = ([first, last]: readonly [number, number]) => first <= code && code <= last
  return families.find(([, ranges]) => ranges.some(isAmong))?.[0] ?? usualFamily
}

/** The pieces of a text that are in one font each */
function splitByFamily(text: string): { readonly text: string; readonly family: string }[] {
  const pieces: { text: string; family: string }[] = []
  for (const letter of text) {
    const family = findFamily(letter)
    const last = pieces.at(-1)
    if (last?.family === family) last.text += letter
    else pieces.push({ text: letter, family })
  }
  return pieces
}

/** A text that runs from right to left, as its letters stand from left to right */
function toVisualText(text: string): string {
  bidi ??= bidiFactory()
  const { getMirroredCharacter } = bidi
  // A mark stands on the letter before it, also in what is turned round.
  const letters = shapeArabic(text).match(/\P{Mn}\p{Mn}*|\p{Mn}+/gu) ?? []
  return letters
    .map(letter => getMirroredCharacter(letter) ?? letter)
    .reverse()
    .join('')
}

/** A PDF draws each piece of text as it is given: in one font, letter by letter from the left. */
export function toPdfText(
  block: TextBlock,
  cellFont: CellFont | null,
  context: Pick<CanvasRenderingContext2D, 'font' | 'measureText'>,
): TextBlock {
  const result = new TextBlock(block.getDirection())
  for (const line of block) {
    const { lineHeight: height, baselineOffset: lineBoxAscent } = line
    const drawn = new TextLine({ height, lineBoxAscent })
    for (const fragment of getVisualFragments(line)) {
      const text = fragment.getRtl() ? toVisualText(fragment.getText()) : fragment.getText()
      for (const piece of splitByFamily(text)) {
        const base = fragment.getFont() ?? cellFont
        const font = base && Object.assign(base.clone(), { name: piece.family })
        context.font = toCanvasFont(font ?? { name: piece.family })
        const { width } = context.measureText(piece.text)
        drawn.addTextFragment(new TextFragment(piece.text, width, font))
      }
    }
    result.addTextLine(drawn)
  }
  return result
}
