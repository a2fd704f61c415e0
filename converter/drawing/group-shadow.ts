import { localChild } from '../xml/local-name.ts'
import { childElement, type XmlElement } from '../xml/xml-element.ts'
import type { DrawingSource } from './drawing-source.ts'
import { type Figure, type Fill, isPicture, type ShapeFigure } from './figure.ts'
import { readShadow } from './read-shadow.ts'

/** What groups hold: those of slides have tables, too. */
type Member = Figure | { readonly kind: 'table' }

/**
 * The shadow of a whole group: copies of its members with shadows, to be drawn behind all of them. If the members
 * themselves had shadows, they would darken each other.
 */
export function readGroupShadow(
  group: XmlElement,
  source: DrawingSource,
  members: readonly Member[],
): ShapeFigure[] {
  const effects = childElement(localChild(group, 'grpSpPr'), 'a:effectLst')
  const shadow = effects && readShadow(effects, source)
  if (!shadow) return []
  return members.filter(isSolidShape).map(({ text: _, ...figure }) => ({ ...figure, shadow }))
}

/** Whether a shape hides the copy of it that throws the shadow: the copy lies behind it, and is drawn with its colours. */
function isSolidShape(member: Member): member is ShapeFigure {
  if (member.kind !== 'shape') return false
  const { fill, line, shadow } = member
  // The copies for an inner group have one: they would double with each group around them.
  return !shadow && (fill || line) !== undefined && !showsThrough(fill) && !showsThrough(line)
}

/** Not for pictures: whether one has holes isn't known before it is drawn. */
const showsThrough = (paint: Fill) => paint && !isPicture(paint) && paint.opacity < 1
