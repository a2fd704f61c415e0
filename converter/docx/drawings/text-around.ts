import type { AnchoredDrawing } from '../../drawing/placed-drawing.ts'
import type { DocxSource, Frame, Story } from '../docx-source.ts'
import { topOnPage } from './anchor-place.ts'

/** Where the paragraph of the drawings stands. */
export interface Surroundings {
  readonly source: DocxSource
  readonly story: Story
  readonly frame: Frame
  /** The paragraph's own line has a picture or shape, as that of a letterhead. */
  readonly hasLogo: boolean
}

/** Charts are nodes of another kind, which only stand in lines. */
export function flowsAround({ node }: AnchoredDrawing, { story, source }: Surroundings): boolean {
  return node.type !== 'chart' && story.kind === 'body' && source.boxes.depth === 0
}

/** Headers and footers also hold what is seen in the middle of the page. */
export function isAmongText(drawing: AnchoredDrawing, { source, story }: Surroundings): boolean {
  const { page } = source
  const { kind } = story
  const top = topOnPage(drawing, page)
  if (top === undefined) return false
  if (kind === 'header') return top >= page.top
  return kind === 'footer' && top + drawing.height <= page.top + page.contentHeight
}
