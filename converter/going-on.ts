import { indentOfItem } from '#common/text/engine-measures.ts'
import type { AttrsJson } from './document-json.ts'
import { round } from './round.ts'

/**
 * Some paragraphs become several nodes, at a page break for example. These are the attributes of all but the first one: only
 * that has the number of a list item, and gets room for it from the engine, so the others are indented as far by themselves.
 * `suffix` makes the id of a heading unique.
 */
export function goingOn(attrs: AttrsJson<'paragraph'>, suffix: string): AttrsJson<'paragraph'> {
  const { listId, listLevel, listMarks: _marks, headingId, ...others } = attrs
  const isListed = listId !== undefined
  const indent = isListed ? indentOfItem(Number(listLevel ?? 0)) : 0
  const widened = (value: unknown) => round(Number(value ?? 0) + indent)
  return {
    ...others,
    ...(isListed && {
      indentLeft: widened(attrs.indentLeft),
      indentFirst: widened(attrs.indentFirst),
    }),
    // Only the first node counts as the heading, for links and screen readers; this one just looks like it.
    // `isLinkTarget` tells the engine so, though no link may lead here.
    ...(headingId !== undefined && { headingId: `${headingId}${suffix}`, isLinkTarget: true }),
  }
}
