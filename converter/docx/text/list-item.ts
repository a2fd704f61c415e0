import { pxFromPt } from '#common/css-units.ts'
import { indentOfItem } from '#common/text/engine-measures.ts'
import type { AttrsJson } from '../../document-json.ts'
import { round } from '../../round.ts'
import type { DocxSource, Story } from '../docx-source.ts'
import { alignAfterMarker, narrowSpace } from '../lines/marker-place.ts'
import { riseForMarker } from '../lines/marker-rise.ts'
import { hasBlankBullet, hasMarker } from '../numbering/numbering-level.ts'
import type { GatheredParagraph } from './gathered-paragraph.ts'

/** What the number or sign before a paragraph makes of it. */
export interface ListItem {
  readonly attrs: AttrsJson<'paragraph'>
  /** px from where the other lines begin to the text of the first one */
  readonly firstLine: number
  /** px that the engine adds to the indents of its level */
  readonly indent: number
}

/** Counts the paragraph in its list. Undefined for one in which no marker takes any room. */
export function readListItem(
  paragraph: GatheredParagraph,
  source: DocxSource,
  { lists, counter }: Story,
): ListItem | undefined {
  const { content, properties, markerLook, markFormat } = paragraph
  const { numbering, runs, settings } = source
  const found = numbering.levelOf(properties.numbering, properties.styleId)
  if (!found) return undefined
  const { definition, index, level } = found
  const numbers = counter.next(definition, index)
  if (markFormat.hidden && content.isEmpty) return undefined
  if (!hasMarker(level)) {
    if (!hasBlankBullet(level)) return undefined
    return { attrs: {}, firstLine: Math.max(0, properties.firstLine ?? 0), indent: 0 }
  }
  const { marks, font, lineFont } = runs.ofMarker(markerLook.style, markerLook.mark, level)
  const marker = { level, levels: definition.levels, numbers, font, marks }
  const { firstLine, shift } = alignAfterMarker(content, marker, properties, settings.tabStep)
  const attrs: AttrsJson<'paragraph'> = {
    listId: lists.listFor(definition, index, numbers),
    listLevel: index,
  }
  if (marks.length > 0) attrs.listMarks = marks
  if (shift > 0) attrs.markerShift = shift
  const lowered = pxFromPt(Math.max(0, -(level.run.raise ?? 0)))
  const rise = riseForMarker(paragraph, lineFont, lowered, source)
  if (rise > 0) attrs.markerRise = rise
  const space = narrowSpace(level, properties, settings.tabStep)
  if (space !== undefined) attrs.markerSpace = round(space)
  return { attrs, firstLine, indent: indentOfItem(index) }
}
