import { sum } from 'es-toolkit'
import type { NodeJson } from '../document-json.ts'
import { type DrawnLine, layOutText } from '../measuring/lay-out-text.ts'
import { engineLook, type UsualLook } from '../measuring/usual-look.ts'
import type { SetText } from './fittable-text.ts'

/** Lays out paragraphs that say how high their lines are, or leave it to what is usual. */
export function setText(
  paragraphs: readonly NodeJson[],
  width: number,
  usual: UsualLook = engineLook,
): SetText {
  const { lines } = layOutText(paragraphs, width, usual)
  return { paragraphs, usual, width, lines, height: seenHeight(paragraphs, lines, usual) }
}

/** px of a text with these lines */
export function textHeight(
  paragraphs: readonly NodeJson[],
  lines: readonly DrawnLine[],
  { before = 0, after = 0 }: UsualLook,
): number {
  const spaces = paragraphs.map(
    ({ attrs }) => Number(attrs?.paddingTop ?? before) + Number(attrs?.paddingBottom ?? after),
  )
  return sum(lines.map(({ height }) => height)) + sum(spaces)
}

/** Like `textHeight`, without the empty lines below it, which nobody misses. */
export function seenHeight(
  paragraphs: readonly NodeJson[],
  lines: readonly DrawnLine[],
  usual: UsualLook,
): number {
  const last = paragraphs.findLastIndex(isSeen)
  const end = paragraphs[last]?.content?.findLastIndex(isSeen) ?? 0
  const seen = lines.filter(
    ({ paragraph, node }) => paragraph < last || (paragraph === last && node <= end),
  )
  return textHeight(paragraphs.slice(0, last + 1), seen, usual)
}

const unseenText = /^[\s\p{Cf}]*$/u

function isSeen({ type, text = '', content = [] }: NodeJson): boolean {
  if (type === 'paragraph') return content.some(isSeen)
  return type === 'text' ? !unseenText.test(text) : type !== 'hard_break' && type !== 'tab'
}
