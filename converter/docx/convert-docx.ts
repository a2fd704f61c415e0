/*
 * Builds the engine's document JSON from the body of a Word main part. Sections and page setup are
 * read first, because the shared `source` is opened with them, and then the body is read into
 * blocks. The later steps work on that one `blocks` array and on one `ListMap`, so their order
 * matters: endnotes are appended in place, lists of embedded documents are taken in, and chapters
 * and page decorations are worked out from the result. Links are connected last, just before the
 * document node is put together.
 */
import type { OfficePackage } from '../container/office-package.ts'
import type { DocumentPayload, NodeJson } from '../document-json.ts'
import type { DrawnImages } from '../images/image-names.ts'
import { unreadBlocks } from '../text-dividers.ts'
import { childElement, elements, type XmlElement } from '../xml/xml-element.ts'
import { LinkedBoxes } from './boxes/linked-boxes.ts'
import { documentNode } from './document-node.ts'
import type { DocxSource, Frame, Story } from './docx-source.ts'
import { findOverhang } from './drawings/overhang.ts'
import { Contents } from './fields/contents.ts'
import { FieldStack } from './fields/field-stack.ts'
import { Links } from './fields/links.ts'
import { flatHeight, flatParagraph, isFlat } from './flat-paragraph.ts'
import { ListMap } from './numbering/list-map.ts'
import { NumberCounter } from './numbering/number-counter.ts'
import { hasGutterAtTop, openSource } from './open-source.ts'
import { readFootnotes, readNotes, withFootnotes } from './read-notes.ts'
import { BodySections } from './sections/body-sections.ts'
import { Chapters } from './sections/chapters.ts'
import { readColumnSections } from './sections/column-sections.ts'
import { readDecorations } from './sections/page-decorations.ts'
import type { BodyBlocks } from './sections/page-sections.ts'
import { readPageSetup } from './sections/page-setup.ts'
import { PaintedPages } from './sections/painted-pages.ts'
import { readSections, type Sections } from './sections/sections.ts'
import { turnSections } from './sections/turned-sections.ts'
import { StoryReader } from './story-reader.ts'

/**
 * `convertText` for the whole main part as it stands in the file: for tests, which need nothing loaded ahead. Throws
 * when the file holds no text part.
 */
export function convertDocx(file: OfficePackage, images: DrawnImages): DocumentPayload {
  return convertText(file, images, file.readXml(file.mainPart))
}

/**
 * Turns a Word file into the document that the engine shows. `root` is its main part, of which the end may be missing
 * (`unreadBlocks`).
 */
export function convertText(
  file: OfficePackage,
  images: DrawnImages,
  root: XmlElement | undefined,
): DocumentPayload {
  const part = file.mainPart
  const body = childElement(root, 'w:body')
  if (!body) throw new Error(`"${part}" holds no document text.`)
  const sections = readSections(body)
  const source = openDocument(file, images, sections)
  const pageColor = readPageColor(root, source)
  const lists = new ListMap('list-')
  const text = readBody(body, sections, pageColor, lists, source)
  const { blocks } = text
  const columnSections = readColumnSections(sections, text, source)
  // While the end of the text is missing, endnotes would land in the middle of it, so they wait
  // for a whole body. `blocks` is the array inside `text`, so chapters and decorations see the
  // added notes too.
  if (isWhole(body)) addEndnotes(blocks, lists, source)
  // This follows `addEndnotes`, which reads the notes of embedded documents with these same inner
  // lists. Taken in earlier, a list that first turns up in such a note could be missed.
  for (const inner of source.embedded.documents) lists.takeIn(inner.lists)
  const { namesTopChapters } = source.settings
  const chapters = new Chapters(blocks, lists.json, { isWhole: isWhole(body), namesTopChapters })
  const decorations = readDecorations(source, part, sections, text, chapters)
  source.links.connect(isWhole(body))
  const document = documentNode(
    { blocks, lists: lists.json, pageColor, columnSections },
    decorations,
    source,
  )
  return { content: { data: document }, comment: { data: [...source.comments.json] } }
}

function openDocument(file: OfficePackage, images: DrawnImages, sections: Sections): DocxSource {
  // The page comes from the main section and has to be known before the source is opened, since
  // the source carries it.
  const page = readPageSetup(sections.main, hasGutterAtTop(file, file.mainPart))
  return openSource(file, images, file.mainPart, {
    page,
    // Only `BodySections` knows of the headers.
    textTop: () => page.top,
    pages: new PaintedPages(page),
    links: new Links(),
    boxes: { counter: new NumberCounter(), count: 0, depth: 0, standIns: 0, lists: new Map() },
    embedded: { count: 0, documents: [] },
  })
}

function readBody(
  body: XmlElement,
  sections: Sections,
  ground: string | undefined,
  lists: ListMap,
  source: DocxSource,
): BodyBlocks {
  const relationships = source.package.relationshipsOf(source.package.mainPart)
  const story: Story = {
    kind: 'body',
    relationships,
    lists,
    counter: new NumberCounter(),
    // Sections are counted from 1.
    fields: new FieldStack(1),
    contents: new Contents(body, source),
    linkedBoxes: new LinkedBoxes(body),
  }
  const frame: Frame = { width: source.page.contentWidth, depth: 0, isBody: true, ground }
  source.notes.beginSection(sections.all[0])
  const bodySections = new BodySections(source, sections)
  const reader = new StoryReader(source, story, bodySections)
  // The sections were read from the full body, so section properties behind the unread marker
  // still count, although the blocks there are left out.
  const text = reader.read(turnSections(withoutUnread(body), sections.main, source), frame)
  // This runs before footnotes are mixed in, while the second entry is still the body block that
  // follows the flat paragraph.
  if (isFlat(text[0]!)) giveUpRoom(text[1])
  const blocks = withFootnotes(text, readFootnotes(source, source.package.mainPart, lists))
  return { blocks, firstBlocks: findFirstBlocks(blocks, bodySections.blocksBefore) }
}

/** Below a paragraph that nobody sees, a table that fills its page would need a second one. */
function giveUpRoom(table: NodeJson | undefined): void {
  const row = table?.type === 'table' ? table.content![0]! : undefined
  // A missing height counts as 0 and stays untouched, as does one no larger than `flatHeight`, so
  // the result is always above zero.
  const height = Number(row?.attrs?.height ?? 0)
  if (row && height > flatHeight) row.attrs = { ...row.attrs, height: height - flatHeight }
}

/**
 * Converted documents share this one node, so changing it in place would affect all of them.
 */
const pageBreak: NodeJson = { type: 'page_break' }

/** Adds the endnotes below the text, and below the drawings that reach beyond its end. */
function addEndnotes(blocks: NodeJson[], lists: ListMap, source: DocxSource): void {
  // The first node is the line above the notes. A page break takes its place when the settings
  // part the endnotes from the text. With no nodes at all, neither is added.
  const [line, ...endnotes] = readNotes(source, source.package.mainPart, lists, ['endnote'])
  const { partsEndnotes } = source.settings
  const notes = line ? [partsEndnotes ? pageBreak : line, ...endnotes] : []
  if (notes.length > 0 && !partsEndnotes) {
    // Footnotes stand elsewhere.
    const text = blocks.filter(({ attrs }) => attrs?.footnote === undefined)
    const overhang = findOverhang(text, source.page.contentWidth, source.paragraphs.usual)
    // An empty paragraph as tall as the overhang pushes the notes below the drawings. After a page
    // break it isn't needed.
    if (overhang > 0) blocks.push(flatParagraph(overhang))
  }
  for (const note of notes) blocks.push(note)
  for (const inner of source.embedded.documents) {
    for (const note of readNotes(inner.source, inner.part, inner.lists)) blocks.push(note)
  }
}

/** The place of each section's first block. `blocksBefore` are the last ones of the sections above. */
function findFirstBlocks(
  blocks: readonly NodeJson[],
  blocksBefore: readonly (NodeJson | undefined)[],
): number[] {
  // Blocks are looked up by identity, so they must be the same objects that the reader noted, not
  // copies.
  const places = new Map<NodeJson | undefined, number>(blocks.map((block, at) => [block, at]))
  return [
    0,
    ...blocksBefore.map(block => {
      // An unknown or undefined block gives -1 + 1 = 0, the start of the text. Footnotes directly
      // after the block belong to the section above and are skipped: for blocks A, footnote, B
      // with A as the last block, the place goes from 1 to 2. If nothing follows, the place equals
      // the number of blocks.
      let next = (places.get(block) ?? -1) + 1
      while (blocks[next]?.attrs?.footnote !== undefined) next++
      return next
    }),
  ]
}

function isWhole(body: XmlElement): boolean {
  return childElement(body, unreadBlocks) === undefined
}

/**
 * Cuts the body at the marker in a shallow copy. The original keeps its marker, which later
 * `isWhole` calls depend on.
 */
function withoutUnread(body: XmlElement): XmlElement {
  const end = elements(body).findIndex(({ name }) => name === unreadBlocks)
  return end === -1 ? body : { ...body, children: elements(body).slice(0, end) }
}

/** Office programs show the colour only where the settings ask for it. */
function readPageColor(
  root: XmlElement | undefined,
  { palette, settings }: DocxSource,
): string | undefined {
  const background = childElement(root, 'w:background')
  const color = background && settings.showsPageColor && palette.color(background, 'w:color')
  return color && color !== 'auto' ? color : undefined
}
