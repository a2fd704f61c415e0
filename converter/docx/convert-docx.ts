import type { ImageNames, OfficePackage } from '../container/office-package.ts'
import type { DocumentPayload, NodeJson } from '../document-json.ts'
import { readTheme } from '../drawing/read-theme.ts'
import { childElement, type XmlElement } from '../xml/xml-element.ts'
import { readComments } from './comments.ts'
import type { DocxSource, Frame, Story } from './docx-source.ts'
import { Notes } from './notes.ts'
import { ListMap } from './numbering/list-map.ts'
import { NumberCounter } from './numbering/number-counter.ts'
import { NumberingDefinitions } from './numbering/numbering-definitions.ts'
import { readNotes } from './read-notes.ts'
import { readDecorations } from './sections/page-decorations.ts'
import { readPageSetup } from './sections/page-setup.ts'
import { readSections } from './sections/sections.ts'
import { readSettings } from './settings.ts'
import { StoryReader } from './story-reader.ts'
import { Palette } from './styles/palette.ts'
import { type BaseParagraph, ParagraphFormats } from './styles/paragraph-formats.ts'
import { StyleSheet } from './styles/style-sheet.ts'
import { TableStyles } from './tables/table-styles.ts'
import { FieldStack } from './text/field-stack.ts'
import { Links } from './text/links.ts'
import { RunFormats } from './text/run-formats.ts'

/** Turns a Word file into the document that the engine shows. Throws when it holds no text part. */
export function convertDocx(file: OfficePackage, images: ImageNames): DocumentPayload {
  const part = file.mainPart
  const body = childElement(file.readXml(part), 'w:body')
  if (!body) throw new Error(`"${part}" holds no document text.`)
  const sections = readSections(body)
  const source = openSource(file, images, part, sections.main)

  const lists = new ListMap('list-')
  const story: Story = {
    kind: 'body',
    relationships: file.relationshipsOf(part),
    lists,
    fields: new FieldStack(),
    pages: { index: 0, isFresh: true },
  }
  const frame: Frame = { width: source.page.contentWidth, depth: 0, isBody: true }
  const blocks = new StoryReader(source, story, sections).read(body, frame)
  blocks.push(...readNotes(source, part, lists))
  const decorations = readDecorations(source, part, sections)
  source.links.connect()

  const { watermark } = decorations
  const document: NodeJson = {
    type: 'doc',
    attrs: { schema: 13, type: 'document', page_setup: source.page.json },
    content: [
      watermark
        ? { type: 'settings', attrs: { finalSection: { watermark } } }
        : { type: 'settings' },
      { type: 'style_editor', content: source.paragraphs.bases.map(styleParagraph) },
      { type: 'invisible', content: source.floating },
      {
        type: 'edit_area',
        attrs: lists.json.size > 0 ? { listMap: Object.fromEntries(lists.json) } : {},
        content: blocks,
      },
      decorations.node,
    ],
  }
  return { content: { data: document }, comment: { data: [...source.comments.json] } }
}

function openSource(
  file: OfficePackage,
  images: ImageNames,
  documentPart: string,
  mainSection: XmlElement | undefined,
): DocxSource {
  const parts = new Map<string, string>()
  for (const { type, target, external } of file.relationshipsOf(documentPart).values()) {
    if (!external) parts.set(type, target)
  }
  const read = (type: string): XmlElement | undefined => {
    const part = parts.get(type)
    return part === undefined ? undefined : file.readXml(part)
  }
  const theme = readTheme(read('theme'))
  const settings = read('settings')
  const palette = new Palette(theme, settings)
  const styles = new StyleSheet(read('styles'), palette, theme)
  const numbering = new NumberingDefinitions(read('numbering'), styles, palette, theme)
  return {
    package: file,
    images,
    theme,
    palette,
    settings: readSettings(settings),
    styles,
    tableStyles: new TableStyles(styles, palette, theme),
    numbering,
    counter: new NumberCounter(),
    paragraphs: new ParagraphFormats(styles, numbering, palette),
    runs: new RunFormats(styles, palette, theme),
    links: new Links(),
    comments: readComments(file, documentPart),
    notes: new Notes(),
    page: readPageSetup(mainSection),
    floating: [],
    boxes: { count: 0, depth: 0, pageNumbers: 0, lists: new Map() },
  }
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
      textMarks: [{ _: 'font_size', value: font.size }, font.family],
    },
  }
}
