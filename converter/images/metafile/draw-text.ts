import { escapeXml } from '#common/markup/escape-xml.ts'
import { combined, type Matrix } from '#common/matrix.ts'
import { namedFamily } from '../../fonts/named-family.ts'
import {
  hasGreekLetters,
  isOpenSymbolFont,
  isSymbolFont,
  symbolText,
} from '../../fonts/symbol-fonts.ts'
import { isBoldWeight } from '../../is-bold-weight.ts'
import { type Fence, findFence } from './fences.ts'
import { rowOfLetters, standAlone } from './letter-places.ts'
import { short, writeMatrix } from './outline.ts'
import type { PainterState } from './painter-state.ts'
import type { Font, StandIn } from './tools.ts'
import { isForColumns, placeUpright } from './upright-letters.ts'

type TextLook = Pick<
  PainterState,
  'font' | 'textColor' | 'textAlign' | 'isOpaque' | 'backgroundColor'
>

/** Lengths are in the units of the drawing. The matrix has its origin where the text begins. */
interface TextPlace {
  readonly matrix: Matrix
  /** from each letter to the next, as far as the drawing says it */
  readonly advances: readonly number[]
  readonly isRightToLeft?: boolean
}

/** Of a line in Arial, in sizes of its letters */
const ascent = 0.905
const lineHeight = 1.117

/** How far the baseline lies below the place of the text, in sizes of its letters */
const baselines = { top: ascent, baseline: 0, bottom: ascent - lineHeight } as const

/** How much of the text lies before its place */
const sharesBefore = { start: 0, middle: 0.5, end: 1 } as const

/** What SVG calls these in texts that begin at the right */
const reversed = { start: 'end', middle: 'middle', end: 'start' } as const

/** The text as SVG; undefined where nothing of it is seen. */
export function drawText(
  text: string,
  look: TextLook,
  { matrix, advances, isRightToLeft }: TextPlace,
): string | undefined {
  const { font, textColor, textAlign } = look
  const height = letterHeight(font)
  const baseline = baselines[textAlign.down] * height
  const letters = lettersOf(text, font)
  const { fence, shown, hasSigns, fillsRoom, standIn } = letters
  const squeeze = hasSigns ? squeezeOf(font, height) : 1
  const place = writeMatrix(combined(matrix, [squeeze, 0, 0, 1, 0, 0]))
  if (fence?.path) {
    const sized = `transform="${place} translate(0 ${short(baseline)}) scale(${short(height)})"`
    return `<path d="${fence.path}" ${sized} ${fenceLook(fence, textColor)}/>`
  }
  if (shown.trim() === '') return undefined
  const line = placeLetters(letters, look, advances, { height, baseline, squeeze })
  const { x, y, turns, length } = line
  const hasLength = !x && length > 0
  // Latin letters run as ever, whatever the drawing says of them.
  const isReversed = isRightToLeft && !x && !standAlone(shown)
  const anchor = isReversed ? reversed[textAlign.across] : textAlign.across
  const attributes = [
    `transform="${place}"`,
    x && `x="${x.map(short).join(' ')}"`,
    `y="${y.map(short).join(' ')}"`,
    turns && `rotate="${turns.join(' ')}"`,
    `font-size="${short(height * (fence?.size ?? 1))}"`,
    `fill="${textColor}"`,
    'xml:space="preserve"',
    isReversed && 'direction="rtl"',
    !x && anchor !== 'start' && `text-anchor="${anchor}"`,
    `font-family="${hasSigns ? '' : namedFamily(font.family.replace(/^@/, ''))}${standIn}"`,
    ...fontAttributes(font),
    // The same width as in the file, although the font may be another one.
    hasLength && `textLength="${short(length)}"`,
    hasLength && fillsRoom && 'lengthAdjust="spacingAndGlyphs"',
  ]
  const element = `<text ${attributes.filter(Boolean).join(' ')}>${escapeXml(shown)}</text>`
  if (!look.isOpaque || length === 0) return element
  return groundOf({ left: line.left, baseline, length, height }, place, look) + element
}

/** Where the letters of a line stand, in units that are as much narrower as the line is squeezed. */
interface PlacedLetters {
  /** of each letter; undefined where they follow each other as their font has it */
  readonly x: readonly number[] | undefined
  /** of each letter, or of all */
  readonly y: readonly number[]
  readonly turns: readonly number[] | undefined
  /** where the line begins */
  readonly left: number
  /** 0 where the drawing doesn't say it */
  readonly length: number
}

function placeLetters(
  { shown, standIn }: Letters,
  { font, textAlign }: TextLook,
  advances: readonly number[],
  { height, baseline, squeeze }: Readonly<Record<'height' | 'baseline' | 'squeeze', number>>,
): PlacedLetters {
  const em = height * squeeze
  const row = rowOfLetters(
    shown,
    advances.map(advance => advance / em),
    standIn,
  )
  const length = row.length * em
  const before = sharesBefore[textAlign.across] * length
  const column = isForColumns(font.family)
    ? placeUpright(shown, advances, height, baseline)
    : undefined
  const places = column?.x ?? row.places?.map(at => at * em)
  return {
    x: places?.map(at => (at - before) / squeeze),
    y: column?.y ?? [baseline],
    turns: column?.turns,
    left: -before / squeeze,
    length: length / squeeze,
  }
}

/** What is behind a line of text in letters `height` high. */
function groundOf(
  line: Readonly<Record<'left' | 'baseline' | 'length' | 'height', number>>,
  transform: string,
  { backgroundColor }: TextLook,
): string {
  const [left, top] = [line.left, line.baseline - ascent * line.height].map(short)
  const [width, height] = [line.length, lineHeight * line.height].map(short)
  return `<path transform="${transform}" d="M${left} ${top}h${width}v${height}H${left}z" fill="${backgroundColor}"/>`
}

/** of letters for which the drawing names no height, in its units */
const usualHeight = 12
/** of a line that a font is asked for by its height, in sizes of its letters */
const askedLine = 1.15

/** A positive height is that of a line, which is taller than its letters. */
const letterHeight = ({ height }: Font): number =>
  height < 0 ? -height : height / askedLine || usualHeight

interface Letters {
  readonly shown: string
  /** The font has signs in the place of letters. Where it is missing, other fonts have these elsewhere. */
  readonly hasSigns: boolean
  readonly fence: Fence | undefined
  /** Signs are as wide as they are high, but letters are stretched to the room that they had. */
  readonly fillsRoom: boolean
  readonly standIn: StandIn
}

/** What is written for a text in a font that only its author's computer has. */
function lettersOf(text: string, { family, standIn }: Font): Letters {
  const hasSigns = isSymbolFont(family)
  const fence = hasSigns ? findFence(family, text) : undefined
  // The signs of open office programs stand among the letters of formulas, and fill their room as these do.
  const fillsRoom = !hasSigns || isOpenSymbolFont(family)
  const isOfFormula = fence || hasGreekLetters(family) || (hasSigns && fillsRoom)
  return {
    shown: fence?.sign ?? (hasSigns ? symbolText(family, text) : text),
    hasSigns,
    fence,
    fillsRoom,
    standIn: isOfFormula ? 'serif' : standIn,
  }
}

/** How wide the signs of the font Symbol are on average, in its sizes */
const usualSignWidth = 0.6
/** The same of the font that open office programs have for signs */
const usualOpenWidth = 0.547
const narrowest = 0.3

/** The share of its width that a sign keeps: equations ask for narrow letters to make high brackets narrower. */
function squeezeOf({ family, width }: Font, height: number): number {
  const usual = (isOpenSymbolFont(family) ? usualOpenWidth : usualSignWidth) * height
  return width > 0 ? Math.min(1, Math.max(narrowest, width / usual)) : 1
}

const fenceLook = ({ isFilled }: Fence, color: string): string =>
  isFilled ? `fill="${color}"` : `fill="none" stroke="${color}" stroke-width=".03"`

const fontAttributes = ({ weight, isItalic, isUnderlined, isStruckOut }: Font) => [
  isBoldWeight(weight) && 'font-weight="bold"',
  isItalic && 'font-style="italic"',
  (isUnderlined || isStruckOut) &&
    `text-decoration="${isUnderlined ? 'underline ' : ''}${isStruckOut ? 'line-through' : ''}"`,
]
