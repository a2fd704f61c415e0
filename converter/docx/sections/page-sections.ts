import type { NodeJson, PageSectionJson } from '../../document-json.ts'
import { round } from '../../round.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { DocxSource } from '../docx-source.ts'
import { engineFormat } from '../numbering/engine-format.ts'
import { propertyValue } from '../property-values.ts'
import { alignText } from './aligned-text.ts'
import type { Chapters } from './chapters.ts'
import { type PageKind, referencesIn } from './decoration-references.ts'
import { readNumberFormat } from './page-number-format.ts'
import { marginsOfSection } from './section-frame.ts'
import { pageOfSection } from './section-paper.ts'
import { beginsPage, firstNumber, firstSide, type Sections } from './sections.ts'
import type { ShownDecorations } from './shown-decorations.ts'

/** What one section says of its pages. */
interface Section {
  readonly properties: XmlElement | undefined
  readonly margins: PageSectionJson['margins']
  readonly paper: PageSectionJson['paper']
  readonly headers: ReadonlyMap<PageKind, string> | undefined
  readonly footers: ReadonlyMap<PageKind, string> | undefined
}

/** The text between headers and footers. */
export interface BodyBlocks {
  readonly blocks: NodeJson[]
  /** the places of the sections' first ones */
  readonly firstBlocks: readonly number[]
}

/**
 * Which headers and footers the pages show, by the block from which on they do: those of the sections, and in their
 * midst wherever a heading that they repeat gives way to the next one.
 */
export function readPageSections(
  sections: Sections,
  { blocks, firstBlocks }: BodyBlocks,
  chapters: Chapters,
  shown: ShownDecorations,
  source: DocxSource,
): PageSectionJson[] {
  const headers = referencesIn(sections, 'header')
  const footers = referencesIn(sections, 'footer')
  const pages: PageSectionJson[] = []
  for (const [index, block] of firstBlocks.entries()) {
    const properties = sections.all[index]
    const own = marginsOfSection(properties, sections.main, source.page)
    const next = index + 1
    // Text is only aligned on pages that it has to itself.
    const align =
      next === firstBlocks.length || beginsPage(sections, next)
        ? propertyValue(properties, 'w:vAlign')
        : undefined
    const page = pageOfSection(properties, sections.main, source.page)
    const margins = alignText(align, blocks.slice(block, firstBlocks[next]), own, page, source)
    const paper =
      page === source.page ? undefined : { width: round(page.width), height: round(page.height) }
    const section = { properties, margins, paper, headers: headers[index], footers: footers[index] }
    // Where nothing of a section is left, the next one begins at the same block.
    if (pages.at(-1)?.block === block) pages.pop()
    const side = index === 0 ? undefined : firstSide(properties)
    pages.push(readFirstPages(section, block, side, chapters, shown))
    const end = firstBlocks[next] ?? Number.POSITIVE_INFINITY
    pages.push(...readLaterPages(section, end, chapters, shown))
  }
  return pages
}

function readFirstPages(
  section: Section,
  block: number,
  side: PageSectionJson['side'],
  chapters: Chapters,
  shown: ShownDecorations,
): PageSectionJson {
  const { properties, margins, paper, headers, footers } = section
  chapters.moveTo(block)
  const header = shown.add('header', properties, headers)
  const footer = shown.add('footer', properties, footers)
  // Only now it is known which headings they repeat.
  const isChapter = chapters.beginsHere(repeatedLevels(section, shown)) || undefined
  const number = firstNumber(properties)
  const numberFormat = textFormat(properties)
  return { block, margins, paper, number, numberFormat, side, isChapter, header, footer }
}

/** The number format of the section's pages, by which the text refers to them. Undefined for the usual one. */
function textFormat(section: XmlElement | undefined): string | undefined {
  const format = engineFormat(readNumberFormat(section) ?? 'decimal')
  return format === 'decimal' ? undefined : format
}

/** Pages that begin with a new chapter before the block at `end`. */
function readLaterPages(
  section: Section,
  end: number,
  chapters: Chapters,
  shown: ShownDecorations,
): PageSectionJson[] {
  const { properties, margins, paper, headers, footers } = section
  const pages: PageSectionJson[] = []
  const nextStart = () => chapters.nextStart(repeatedLevels(section, shown))
  for (let block = nextStart(); block < end; block = nextStart()) {
    chapters.moveTo(block)
    pages.push({
      block,
      margins,
      paper,
      numberFormat: textFormat(properties),
      isWithin: true,
      isChapter: chapters.beginsHere(repeatedLevels(section, shown)) || undefined,
      header: shown.addLater('header', properties, headers),
      footer: shown.addLater('footer', properties, footers),
    })
  }
  return pages
}

/** The levels of the headings that the section's headers and footers repeat, as far as these are read. */
function repeatedLevels({ headers, footers }: Section, shown: ShownDecorations): number[] {
  return [...shown.levelsIn(headers), ...shown.levelsIn(footers)]
}
