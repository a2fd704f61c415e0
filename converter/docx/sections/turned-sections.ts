import { emuFromPx } from '../../drawing/units.ts'
import { flatSpacing } from '../../word-elements.ts'
import { makeElement } from '../../xml/make-element.ts'
import { replaceChildren } from '../../xml/replace-children.ts'
import { childElement, descendant, elements, type XmlElement } from '../../xml/xml-element.ts'
import type { DocxSource } from '../docx-source.ts'
import { extentOf } from '../lines/paragraph-extent.ts'
import { makeTurnedContent, turnOf } from '../tables/turned-cell.ts'
import { pageOfSection } from './section-paper.ts'
import { readTextGrid } from './text-grid.ts'

/** How much of a page is filled: what text needs is only estimated here, and what has no room in a box would be cut off. */
const surelyFree = 0.9

/**
 * The text of a section may run up or down its pages, where the engine's pages have upright text alone. On each
 * page it stands in a box for that, if no paragraph is longer than a page.
 */
export function turnSections(
  body: XmlElement,
  main: XmlElement | undefined,
  source: DocxSource,
): XmlElement {
  const children: XmlElement[] = []
  let section: XmlElement[] = []
  for (const block of elements(body)) {
    const end = block.name === 'w:sectPr' ? block : descendant(block, 'w:pPr', 'w:sectPr')
    section.push(block)
    if (!end) continue
    for (const shown of turned(section, end, main, source) ?? section) children.push(shown)
    section = []
  }
  return { ...body, children: [...children, ...section] }
}

/** Undefined for a section that stays as it is. */
function turned(
  blocks: readonly XmlElement[],
  end: XmlElement,
  main: XmlElement | undefined,
  source: DocxSource,
): XmlElement[] | undefined {
  const paragraphs = blocks.filter(block => block !== end).map(withoutEnd)
  const turn = turnOf(end, paragraphs)
  if (!turn || !paragraphs.every(({ name }) => name === 'w:p')) return undefined
  const { contentWidth: width, contentHeight } = pageOfSection(end, main, source.page)
  // The engine's lines are whole px high, also that of a box which takes a whole page.
  const height = Math.floor(contentHeight)
  const grid = readTextGrid(end).lines
  const pages = spreadOverPages(paragraphs, height, width * surelyFree, grid, source)
  if (!pages) return undefined
  const last =
    end === blocks.at(-1) ? end : makeElement('w:p', {}, [makeElement('w:pPr', {}, [end])])
  const vert = turn.inColumns ? 'eaVert' : turn.deg === 90 ? 'vert' : 'vert270'
  return [...pages.map(content => boxOf(content, vert, width, height)), last]
}

/**
 * `length` is that of lines, `room` what those of a page have together, `grid` how far they are apart where they keep to one.
 * Undefined if a paragraph needs more.
 */
function spreadOverPages(
  paragraphs: readonly XmlElement[],
  length: number,
  room: number,
  grid: number | undefined,
  source: DocxSource,
): XmlElement[][] | undefined {
  const pages: XmlElement[][] = []
  let free = 0
  for (const paragraph of paragraphs) {
    const needed = extentOf(paragraph, source, grid).heightIn(length)
    if (needed > room) return undefined
    if (needed > free) {
      pages.push([])
      free = room
    }
    pages.at(-1)!.push(paragraph)
    free -= needed
  }
  return pages
}

function withoutEnd(paragraph: XmlElement): XmlElement {
  const properties = childElement(paragraph, 'w:pPr')
  if (!childElement(properties, 'w:sectPr')) return paragraph
  const kept = elements(properties!).filter(({ name }) => name !== 'w:sectPr')
  return replaceChildren(paragraph, child =>
    child === properties ? { ...properties, children: kept } : child,
  )
}

/** A paragraph with a text box in its line. */
function boxOf(
  content: readonly XmlElement[],
  vert: string,
  width: number,
  height: number,
): XmlElement {
  const extent = { cx: emuFromPx(width), cy: emuFromPx(height) }
  const shape = makeElement('wps:wsp', {}, [
    makeElement('wps:spPr', {}, [makeElement('a:prstGeom', { prst: 'rect' })]),
    makeElement('wps:txbx', {}, [makeTurnedContent(content)]),
    makeElement('wps:bodyPr', { vert, lIns: 0, tIns: 0, rIns: 0, bIns: 0 }),
  ])
  const graphic = makeElement('a:graphic', {}, [makeElement('a:graphicData', {}, [shape])])
  const inline = makeElement('wp:inline', {}, [makeElement('wp:extent', extent), graphic])
  return makeElement('w:p', {}, [
    makeElement('w:pPr', {}, [flatSpacing]),
    makeElement('w:r', {}, [makeElement('w:drawing', {}, [inline])]),
  ])
}
