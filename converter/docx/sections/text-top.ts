import type { DocxSource } from '../docx-source.ts'
import { heightOfText } from '../text/height-of-text.ts'
import { hasCoverPage, isExactMargin } from './page-setup.ts'
import { referencesIn, type Sections } from './sections.ts'

/** px from the paper's upper edge to the text of the first page: a header that needs more than the margin moves it down. */
export function findTextTop(source: DocxSource, sections: Sections): number {
  const { page } = source
  const [section] = sections.all
  const [references] = referencesIn(sections, 'header')
  const id = references?.get(hasCoverPage(section) ? 'cover' : 'normal')
  const { package: file } = source
  const target = id && file.relationshipsOf(file.mainPart).get(id)?.target
  const header = target && file.readXml(target)
  if (!header || isExactMargin(section, 'top')) return page.top
  const end = page.header + heightOfText(header, page.contentWidth, source)
  return Math.min(Math.max(page.top, end), page.top + page.contentHeight / 2)
}
