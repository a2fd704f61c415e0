/*
 * Scales blocks in two passes: `scaleLetters` resizes letters, list markers and set line heights
 * however deeply they are nested, then top-level paragraphs get their paddings and indents
 * multiplied by the same factor. Both passes copy what they change, so the blocks passed in stay
 * as they were.
 */
import type { AttrsJson, NodeJson } from '../document-json.ts'
import { lookOf } from '../measuring/lay-out-text.ts'
import type { UsualLook } from '../measuring/usual-look.ts'
import { round } from '../round.ts'
import { scaleLetters } from './scale-letters.ts'

type Lengths = Pick<
  AttrsJson<'paragraph'>,
  'paddingTop' | 'paddingBottom' | 'indentLeft' | 'indentRight' | 'indentFirst'
>

/** The same text as if seen from nearer or further away: its letters, lines, indents, and the spaces between paragraphs. */
export function scaleText(
  blocks: readonly NodeJson[],
  scale: number,
  usual: UsualLook,
): readonly NodeJson[] {
  if (scale === 1) return blocks
  return scaleLetters(blocks, scale, usual).map(block =>
    block.type === 'paragraph' ? scaleSpaces(block, scale, usual) : block,
  )
}

function scaleSpaces(paragraph: NodeJson, scale: number, usual: UsualLook): NodeJson {
  const { before = 0, after = 0 } = lookOf(paragraph, usual)
  const { paddingTop, paddingBottom, indentLeft, indentRight, indentFirst } = paragraph.attrs ?? {}
  const scaled = (px: unknown) => round(Number(px) * scale)
  // Usual spaces are written out even where the paragraph sets none, since `usual` itself isn't
  // scaled: 8 px before it at a scale of 0.5 become a `paddingTop` of 4. Missing indents stay
  // missing, as `Number(undefined)` would give NaN.
  const lengths: Lengths = {
    paddingTop: scaled(paddingTop ?? before),
    paddingBottom: scaled(paddingBottom ?? after),
    ...(indentLeft !== undefined && { indentLeft: scaled(indentLeft) }),
    ...(indentRight !== undefined && { indentRight: scaled(indentRight) }),
    ...(indentFirst !== undefined && { indentFirst: scaled(indentFirst) }),
  }
  return { ...paragraph, attrs: { ...paragraph.attrs, ...lengths } }
}
