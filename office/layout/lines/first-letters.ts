import type { ScriptRules } from '#common/text/characters/script-rules.ts'
import type { LineResult } from '#common/text/lines/line-results.ts'
import { cutInline } from './cut-inline.ts'
import { getInlineResult } from './element-results.ts'

/** Browsers stretch a justified line on both sides of such a letter. */
const stretchedLetter = /^[\u3001-\u30ff\p{Ideographic}\uff01-\uff60]\p{M}*/u

/**
 * Gives the first letter behind a list's marker, or behind a line's last tab, an inline of its own, so that it can stay
 * there when the line is stretched.
 */
export function partFirstLetters(
  lines: readonly LineResult[],
  hasMarker: boolean,
  scripts: ScriptRules | undefined,
): void {
  for (const [index, { inlines }] of lines.entries()) {
    const at = inlines.findLastIndex(({ item }) => item.type === 'tab') + 1
    const first = inlines[at]
    if (first?.item.type !== 'text' || (at === 0 && (index > 0 || !hasMarker))) continue
    const [letter = ''] = stretchedLetter.exec(first.text) ?? []
    if (letter === '' || letter === first.text) continue
    inlines.splice(at, 1, ...cutInline(first, letter.length, scripts))
  }
}

/** Whether the element has but a letter beside which its line would be stretched. */
export function isStretchedLetter(element: Element): boolean {
  const { text = '' } = getInlineResult(element) ?? {}
  return text !== '' && stretchedLetter.exec(text)?.[0] === text
}
