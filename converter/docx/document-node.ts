import { documentVersion } from '#common/files/document-versions.ts'
import type { AttrsJson, ColumnSectionJson, NodeJson } from '../document-json.ts'
import { sizeMark } from '../fonts/size-mark.ts'
import type { DocxSource } from './docx-source.ts'
import type { ListJson } from './numbering/list-map.ts'
import type { Decorations } from './sections/page-decorations.ts'
import type { PageSetup } from './sections/page-setup.ts'
import type { DocxSettings } from './settings.ts'
import type { BaseParagraph } from './styles/paragraph-formats.ts'

interface TextBlocks {
  readonly blocks: readonly NodeJson[]
  /** the lists that the blocks belong to, by id */
  readonly lists: ReadonlyMap<string, ListJson>
  readonly pageColor: string | undefined
  readonly columnSections: readonly ColumnSectionJson[]
}

/** A document as the engine opens it. */
export function documentNode(
  text: TextBlocks,
  decorations: Decorations,
  { page, paragraphs, settings }: DocxSource,
): NodeJson {
  const attrs: AttrsJson<'doc'> = {
    schema: documentVersion,
    type: 'document',
    page_setup: page.json,
  }
  return {
    type: 'doc',
    attrs,
    content: [
      settingsNode(decorations),
      { type: 'style_editor', content: paragraphs.bases.map(styleParagraph) },
      // For drawings apart from the text. Here, all drawings stand in paragraphs, but the engine asks for the node.
      { type: 'invisible', content: [] },
      textNode(text, decorations, page, settings),
      decorations.node,
    ],
  }
}

function settingsNode({ watermark }: Decorations): NodeJson {
  if (!watermark) return { type: 'settings' }
  const attrs: AttrsJson<'settings'> = { finalSection: { watermark } }
  return { type: 'settings', attrs }
}

/** The normal paragraph, and the headings from the highest, whose level is 0. */
function styleParagraph({ font, lineBox, before, after }: BaseParagraph, index: number): NodeJson {
  const heading = index - 1
  return {
    type: 'style_paragraph',
    attrs: {
      ...(heading < 0 ? {} : { headingId: `_heading${heading}`, headingLevel: heading }),
      lineBox,
      paddingTop: before,
      paddingBottom: after,
      textMarks: [sizeMark(font.size), font.family],
    } satisfies AttrsJson<'style_paragraph'>,
  }
}

/** The text begins with what is too high for a header, or stands too far below it. */
function textNode(
  { blocks, lists, pageColor, columnSections }: TextBlocks,
  { letterhead }: Decorations,
  { lineNumbers }: PageSetup,
  { footnoteLine, sharesLayers }: DocxSettings,
): NodeJson {
  // No page ends below the first line of a paragraph, or above its last one, unless the paragraph allows it.
  const attrs: AttrsJson<'edit_area'> = { spaceEndsWithPage: true, linesTogether: 2 }
  const listMap = { ...Object.fromEntries(lists), ...(letterhead?.attrs?.listMap as object) }
  if (Object.keys(listMap).length > 0) attrs.listMap = listMap
  if (lineNumbers) {
    attrs.lineNumberStep = lineNumbers.step
    if (lineNumbers.goesOn) attrs.lineNumbersGoOn = true
  }
  if (columnSections.length > 0) {
    const above = letterhead?.content?.length ?? 0
    attrs.columnSections = columnSections.map(section => ({
      ...section,
      block: section.block + above,
      end: section.end + above,
    }))
  }
  if (pageColor) attrs.pageColor = pageColor
  if (sharesLayers) attrs.sharesLayers = true
  if (footnoteLine) attrs.footnoteLine = footnoteLine
  return { type: 'edit_area', attrs, content: [...(letterhead?.content ?? []), ...blocks] }
}
