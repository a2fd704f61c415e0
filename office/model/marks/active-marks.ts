import type { Schema } from '../schema/schema.ts'
import type { Mark } from './mark.ts'
import { addToSet, filterSet, type MarkSet } from './mark-set.ts'

/** Marks that come with a link, and go where it ends. */
const linkLooks = ['color', 'underline']

/**
 * The marks that a position between two inline nodes takes on: those of the node on one side, seen
 * against `otherMarks`, those of the node on the other side or of the block.
 */
export function computeActiveMark(schema: Schema, marks: MarkSet, otherMarks: MarkSet): MarkSet {
  return filterSet(
    leaveLink(schema, marks, otherMarks),
    mark => mark.type.inclusiveBefore || mark.isInSet(otherMarks),
  )
}

function leaveLink(schema: Schema, marks: MarkSet, otherMarks: MarkSet): MarkSet {
  const linkType = schema.maybeMarkType('link')
  const link = linkType?.findFromSet(marks)
  if (!linkType || !link) return marks

  const otherLink = linkType.findFromSet(otherMarks)
  if (otherLink && link.eq(otherLink)) return marks

  let left = otherLink ? linkType.removeFromSet(marks) : marks
  for (const name of linkLooks) {
    const type = schema.maybeMarkType(name)
    if (!type) continue
    const outside: Mark | null = otherLink ? null : type.findFromSet(otherMarks)
    left = outside ? addToSet(outside, type.removeFromSet(left)) : type.removeFromSet(left)
  }
  return left
}
