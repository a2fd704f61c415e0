import { documentVersion } from '#common/document-versions.ts'
import type { DrawnImages, OfficePackage } from '../container/office-package.ts'
import type { AttrsJson, DocumentPayload, NodeJson } from '../document-json.ts'
import { sizeMark } from '../fonts/size-mark.ts'
import { unreadBlocks } from '../text-top.ts'
import { childElement, elements, type XmlElement } from '../xml/xml-element.ts'
import type { DocxSource, Frame, Story } from './docx-source.ts'
import { flatParagraph } from './flat-paragraph.ts'
import { ListMap } from './numbering/list-map.ts'
import { hasGutterAtTop, openSource } from './open-source.ts'
import { readNotes } from './read-notes.ts'
import { Chapters } from './sections/chapters.ts'
import { readDecorations } from './sections/page-decorations.ts'
import { readPageSetup } from './sections/page-setup.ts'
import { PaintedPages } from './sections/painted-pages.ts'
import { readSections } from './sections/sections.ts'
import { turnSections } from './sections/turned-sections.ts'
import { StoryReader } from './story-reader.ts'
import type { BaseParagraph } from './styles/paragraph-formats.ts'
import { FieldStack } from './text/field-stack.ts'
import { Links } from './text/links.ts'
import { findOverhang } from './text/overhang.ts'

/** Turns a Word file into the document that the engine shows. Throws when it holds no text part. */
export function convertDocx(file: OfficePackage, images: DrawnImages): DocumentPayload {
  return convertText(file, images, file.readXml(file.mainPart))
}

/** `root` is the file's main part, of which the end may be missing (`unreadBlocks`). */
export function convertText(
  file: OfficePackage,
  images: DrawnImages,
  root: XmlElement | undefined,
): DocumentPayload {
  const part = file.mainPart
  const body = childElement(root, 'w:body')
  if (!body) throw new Error(`"${part}" holds no document text.`)
  const sections = readSections(body)
  const page = readPageSetup(sections.main, hasGutterAtTop(file, part))
  const source = openSource(file, images, part, {
    page,
    paint: new PaintedPages(page),
    links: new Links(),
    boxes: { count: 0, depth: 0, lists: new Map() },
    embedded: { count: 0, documents: [] },
  })

  const lists = new ListMap('list-')
  const story: Story = {
    kind: 'body',
    relationships: file.relationshipsOf(part),
    lists,
    fields: new FieldStack(),
  }
  const pageColor = readPageColor(root, source)
  const { contentWidth: width } = source.page
  const frame: Frame = { width, depth: 0, isBody: true, ground: pageColor }
  const read = turnSections(withoutUnread(body), source)
  const reader = new StoryReader(source, story, sections)
  const blocks = reader.read(read, frame)
  const firstBlocks = findFirstBlocks(blocks, reader.blocksBefore)
  const notes = isWhole(body) ? readNotes(source, part, lists) : []
  const overhang = findOverhang(blocks, width, source.paragraphs.usual)
  if (notes.length > 0 && overhang > 0) blocks.push(flatParagraph(overhang))
  blocks.push(...notes)
  for (const inner of source.embedded.documents) {
    if (isWhole(body)) blocks.push(...readNotes(inner.source, inner.part, inner.lists))
    lists.takeIn(inner.lists)
  }
  const chapters = new Chapters(blocks, lists.json, isWhole(body))
  const decorations = readDecorations(source, part, sections, firstBlocks, chapters)
  source.links.connect(isWhole(body))

  const { watermark, letterhead, drawings } = decorations
  if (drawings.length > 0) blocks[0]!.content = [...drawings, ...(blocks[0]!.content ?? [])]
  blocks.unshift(...(letterhead?.content ?? []))
  const listMap = { ...Object.fromEntries(lists.json), ...(letterhead?.attrs?.listMap as object) }
  const area: AttrsJson<'edit_area'> = { spaceEndsWithPage: true, linesTogether: 2 }
  if (Object.keys(listMap).length > 0) area.listMap = listMap
  if (pageColor) area.pageColor = pageColor
  const document: NodeJson = {
    type: 'doc',
    attrs: {
      schema: documentVersion,
      type: 'document',
      page_setup: source.page.json,
    } satisfies AttrsJson<'doc'>,
    content: [
      watermark
        ? {
            type: 'settings',
            attrs: { finalSection: { watermark } } satisfies AttrsJson<'settings'>,
          }
        : { type: 'settings' },
      { type: 'style_editor', content: source.paragraphs.bases.map(styleParagraph) },
      { type: 'invisible', content: [] },
      { type: 'edit_area', attrs: area, content: blocks },
      decorations.node,
    ],
  }
  return { content: { data: document }, comment: { data: [...source.comments.json] } }
}

/** The places of the sections' first blocks. */
function findFirstBlocks(
  blocks: readonly NodeJson[],
  blocksBefore: readonly (NodeJson | undefined)[],
): number[] {
  const places = new Map<NodeJson | undefined, number>(blocks.map((block, at) => [block, at]))
  return [
    0,
    ...blocksBefore.map(block => {
      const next = (places.get(block) ?? -1) + 1
      // One that goes on on the same page may begin with a page break.
      return blocks[next]?.type === 'page_break' ? next + 1 : next
    }),
  ]
}

function isWhole(body: XmlElement): boolean {
  return childElement(body, unreadBlocks) === undefined
}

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

/** The normal paragraph, and the headings from the highest. */
function styleParagraph(
  { font, lineHeight, before, after }: BaseParagraph,
  index: number,
): NodeJson {
  const heading = index - 1
  return {
    type: 'style_paragraph',
    attrs: {
      ...(heading < 0 ? {} : { headingId: `_heading${heading}`, headingLevel: heading }),
      lineHeight,
      paddingTop: before,
      paddingBottom: after,
      textMarks: [sizeMark(font.size), font.family],
    } satisfies AttrsJson<'style_paragraph'>,
  }
}
