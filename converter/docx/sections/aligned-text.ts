import type { NodeJson, PageSectionJson } from '../../document-json.ts'
import { blocksHeight } from '../../measuring/blocks-height.ts'
import { round } from '../../round.ts'
import type { DocxSource } from '../docx-source.ts'
import type { PageSetup } from './page-setup.ts'

/** No page holds more. */
const mostBlocks = 200

/**
 * The px above and below a section's text, `margins` if it says so itself. Covers stand in the middle or at the end of
 * their page; a text that goes on to another page fills the first one in any case.
 */
export function alignText(
  align: string | undefined,
  blocks: readonly NodeJson[],
  margins: PageSectionJson['margins'],
  page: PageSetup,
  { page: main, paragraphs }: DocxSource,
): PageSectionJson['margins'] {
  if ((align !== 'center' && align !== 'bottom') || blocks.length > mostBlocks) return margins
  const usual = { top: page.top, bottom: page.height - page.top - page.contentHeight }
  const { top, bottom } = margins ?? usual
  if (blocks.some(({ type }, at) => type === 'page_break' && at < blocks.length - 1)) return margins
  // Text on another paper is laid out in the main page's width, too: indents make its lines shorter or longer, see
  // `frameOfSection`.
  const height = blocksHeight(blocks, main.contentWidth, paragraphs.usual)
  const rest = page.height - top - bottom - height
  if (rest <= 0) return margins
  return { top: round(top + (align === 'center' ? rest / 2 : rest)), bottom }
}
