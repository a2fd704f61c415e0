import { readOffset } from '#office/view/core/pm-element/element-kinds.ts'
import { previousSegment } from '#office/view/core/pm-element/segments.ts'
import type { FillingTools } from '../page-in-progress.ts'
import type { SpaceCursor } from '../space-cursor.ts'

/** The page belongs to the section of its first block, whose headers may leave it more or less room. */
export function chooseSection({ builder, paginator }: FillingTools, cursor: SpaceCursor): void {
  cursor.ensureContent()
  const index = cursor.space_index
  const pages = paginator.getPageControl()
  if (!pages.sections.hasAny) return
  const block = cursor.dom
  // Where only footnotes go on, the page is like the one before.
  if (block) pages.sections.beginPage(index, readOffset(block) ?? 0, !previousSegment(block))
  const height = pages.getPageContentHeight(index)
  if (builder.ensurePageBlocker(index).subpages.at(-1)?.[1] === height) return
  paginator.getBlockerControl().resizePage(index)
  cursor.updateSpace()
}
