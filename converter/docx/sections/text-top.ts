import type { DocxSource } from '../docx-source.ts'
import { heightOfText } from '../drawings/height-of-text.ts'
import { referencesIn } from './decoration-references.ts'
import { hasCoverPage, isExactMargin, type PageSetup } from './page-setup.ts'
import type { Sections } from './sections.ts'

/**
 * px from the paper's upper edge to the text of a section's first page: a header that needs more than the margin moves it
 * down.
 */
export function findTextTop(
  source: DocxSource,
  sections: Sections,
  page: PageSetup,
  index = 0,
): number {
  const section = sections.all[index]
  const references = referencesIn(sections, 'header')[index]
  const id = references?.get(hasCoverPage(section) ? 'cover' : 'normal')
  const { package: file } = source
  const target = id && file.relationshipsOf(file.mainPart).get(id)?.target
  const header = target && file.readXml(target)
  if (!header || isExactMargin(section, 'top')) return page.top
  // The height is an estimate: whatever it is, half of the page is left to the text.
  const end = page.header + heightOfText(header, page.contentWidth, source)
  return Math.min(Math.max(page.top, end), page.top + page.contentHeight / 2)
}
