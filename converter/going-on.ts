import { markerIndent } from '#common/text/engine-measures.ts'
import type { AttrsJson } from './document-json.ts'
import { round } from './round.ts'

/**
 * What a paragraph that goes on in another node gives that: its number stands before the first one alone, and so does the
 * room that the engine adds for it. `suffix` tells headings apart.
 */
export function goingOn(attrs: AttrsJson<'paragraph'>, suffix: string): AttrsJson<'paragraph'> {
  const { listId, listLevel, listMarks: _marks, headingId, ...others } = attrs
  const isListed = listId !== undefined
  const indent = isListed ? markerIndent * (Number(listLevel ?? 0) + 1) : 0
  const widened = (value: unknown) => round(Number(value ?? 0) + indent)
  return {
    ...others,
    ...(isListed && {
      indentLeft: widened(attrs.indentLeft),
      indentFirst: widened(attrs.indentFirst),
    }),
    // It looks like the heading, which is read out once, and links lead to that alone.
    ...(headingId !== undefined && { headingId: `${headingId}${suffix}`, isLinkTarget: true }),
  }
}
