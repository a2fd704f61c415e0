import { ptFromPx } from '#common/css-units.ts'
import { drawnFont } from '#common/fonts/drawn-font.ts'
import { lineBreaks } from '#common/text/code-points.ts'
import { singleLineHeight, usualFont } from '#common/text/engine-measures.ts'
import type { MarkJson, NodeJson } from '../document-json.ts'
import { sizeMark } from '../fonts/size-mark.ts'
import { layOutText } from '../measuring/lay-out-text.ts'
import type { Box } from './figure.ts'

/** pt in which letters are measured: widths of small letters are rounded more */
const trialSize = 100
/** pt; boxes that have room for larger letters get letters of this size */
const largest = 400

export interface LetteringFont {
  readonly name?: string | undefined
  readonly isBold?: boolean
}

/** The size, in pt, of letters that fill a box: the largest at which the words are neither too wide nor too high. */
export function fittingSize(
  words: string,
  { width, height }: Pick<Box, 'width' | 'height'>,
  { name = usualFont.family, isBold = false }: LetteringFont = {},
): number {
  const marks: MarkJson[] = [
    sizeMark(trialSize),
    { _: 'font_family', value: drawnFont(name) },
    ...(isBold ? [{ _: 'strong' } as const] : []),
  ]
  const lines = words.split(lineBreaks).map(
    (text): NodeJson => ({
      type: 'paragraph',
      content: text ? [{ type: 'text', text, marks }] : [],
    }),
  )
  const drawn = layOutText(lines, Number.POSITIVE_INFINITY).lines
  const widest = Math.max(1, ...drawn.map(line => line.width))
  const ofHeight = ptFromPx(height) / (lines.length * singleLineHeight)
  return Math.max(
    1,
    Math.min(largest, Math.floor(Math.min((trialSize * width) / widest, ofHeight))),
  )
}
