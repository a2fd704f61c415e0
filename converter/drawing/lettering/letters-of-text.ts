/*
 * Joins the words of all paragraphs into one WordArt, and takes font, size, fill and outline from
 * the marks of a single node. Marks of later nodes aren't looked at, so a text of mixed looks gets
 * one look. Its shadow comes from the caller and turns into a moved copy of the letters.
 */
import { pxFromPt } from '#common/css-units.ts'
import type { MarkJson, NodeJson } from '../../document-json.ts'
import { markedSize } from '../../fonts/size-mark.ts'
import { hasMark } from '../../has-mark.ts'
import { paintOfCss } from '../color/paint-color.ts'
import type { BlendedPaint, CastCopy, Fill, Line, Shadow, WordArt } from '../figure.ts'
import { shadowDistance } from '../shadow-distance.ts'
import { usualTextSize } from '../usual-text-size.ts'
import { isRound, type LetterWarp } from './letter-forms.ts'

/**
 * The text as letters to be bent, which all look like the first one. Undefined where there are no letters, or pictures and
 * fields among them.
 */
export function lettersOfText(
  paragraphs: readonly NodeJson[],
  { form }: LetterWarp,
  shadow: Shadow | undefined,
): WordArt | undefined {
  const nodes = paragraphs.flatMap(({ content = [] }) => content)
  // Blank text at the start is passed over, so its marks don't decide the look.
  const first = nodes.find(({ text }) => text?.trim())
  if (!first || nodes.some(({ type }) => !lettersOnly.has(type))) return undefined
  const { marks = [] } = first
  const markOf = (name: string) => marks.find(({ _ }) => _ === name)
  const size = markedSize(marks) ?? usualTextSize
  const font = markOf('font_family')?.value
  return {
    words: wordsIn(paragraphs),
    size,
    ...(font !== undefined && { font: String(font) }),
    isBold: hasMark(marks, 'strong'),
    isItalic: hasMark(marks, 'em'),
    form,
    ownSize: isRound(form) ? pxFromPt(size) : undefined,
    align: sideOf(paragraphs[0]?.attrs?.textAlign),
    fill: fillOf(markOf('color'), markOf('text_gradient')),
    line: lineOf(markOf('text_outline')),
    shadows: shadow && [castBy(shadow)],
  }
}

/**
 * Undefined for centred text too; `setBentLetters` then has no share to put before shorter lines.
 */
const sideOf = (align: unknown): WordArt['align'] =>
  align === 'left' || align === 'right' ? align : undefined

const lettersOnly = new Set<NodeJson['type']>(['text', 'tab', 'hard_break'])

/** The text as it is written, each of its lines for itself. */
export const wordsIn = (paragraphs: readonly NodeJson[]): string =>
  paragraphs.map(lineIn).join('\n').trim()

/**
 * A tab has no text and becomes a space: "a", tab, "b", hard break gives "a b" and a new line.
 */
const lineIn = ({ content = [] }: NodeJson): string =>
  content.map(({ type, text }) => text ?? (type === 'hard_break' ? '\n' : ' ')).join('')

/**
 * The plain colour stays beside the blend, so that a budget can drop the gradient and still has
 * something to paint.
 */
function fillOf(color: MarkJson | undefined, gradient: MarkJson | undefined): Fill {
  const plain = paintOfCss(String(color?.value ?? '#000000'))
  if (!gradient) return plain
  // as in "#ff0000 0%,#0000ff 100%"
  const stops = String(gradient.value)
    .split(',')
    .map(stop => {
      const [name = '', at] = stop.split(' ')
      // `parseFloat` stops at the percent sign: "50%" gives 0.5. A stop without a place lies at 0.
      return { ...paintOfCss(name), at: Number.parseFloat(at ?? '0') / 100 }
    })
  const blend = { kind: 'gradient', stops, deg: Number(gradient.deg), isScaled: false } as const
  return { ...plain, blend } satisfies BlendedPaint
}

function lineOf(outline: MarkJson | undefined): Line | undefined {
  if (!outline) return undefined
  const width = pxFromPt(Number(outline.width))
  return { ...paintOfCss(String(outline.value)), width, start: 'none', end: 'none' }
}

/** Browsers would take long to blur the copy: one with soft edges is drawn paler instead. */
function castBy({ deg, distance, blur, color, opacity }: Shadow): CastCopy {
  // The matrix only moves the copy. With blur 6, distance 4 and opacity 0.5, it is drawn at 0.25.
  const { x, y } = shadowDistance({ deg, distance })
  return { color, opacity: blur > distance ? opacity / 2 : opacity, matrix: [1, 0, 0, 1, x, y] }
}
