import { elements, type XmlElement } from '../../xml/xml-element.ts'
import type { DocxSource } from '../docx-source.ts'
import { extentOf } from '../text/text-frames.ts'
import { hasCoverPage, isExactMargin } from './page-setup.ts'
import { referencesIn, type Sections } from './sections.ts'

/** A drawing that doesn't stand in a line */
const isFloating = ({ name, attributes }: XmlElement) =>
  name === 'wp:anchor' ||
  (name.startsWith('v:') && /position:\s*absolute/.test(attributes.style ?? ''))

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
  const end = page.header + heightOf(header, page.contentWidth, source)
  return Math.min(Math.max(page.top, end), page.top + page.contentHeight / 2)
}

/** px of its text, each line of a table as high as its highest cell */
function heightOf(parent: XmlElement, width: number, source: DocxSource): number {
  return elements(parent).reduce((height, block) => {
    if (block.name === 'w:p') {
      return height + extentOf(withoutFloating(block), source).heightIn(width)
    }
    if (block.name === 'w:tr') {
      const cells = elements(block).filter(({ name }) => name === 'w:tc')
      const heights = cells.map(cell => heightOf(cell, width / cells.length, source))
      return height + Math.max(0, ...heights)
    }
    return (
      height + (/^w:(?:tbl|sdt|sdtContent)$/.test(block.name) ? heightOf(block, width, source) : 0)
    )
  }, 0)
}

function withoutFloating(element: XmlElement): XmlElement {
  const children = element.children.flatMap(child => {
    if (typeof child === 'string') return child
    // Its other forms would count again.
    if (isFloating(child) || child.name === 'mc:Fallback') return []
    return withoutFloating(child)
  })
  return { ...element, children }
}
