import { BuiltDocument } from '../../container/built-document.ts'
import { findRelated } from '../../container/find-related.ts'
import type { OfficePackage } from '../../container/office-package.ts'
import { openPackage } from '../../container/open-package.ts'
import { isZip } from '../../container/zip-directory.ts'
import type { DrawnImages } from '../../images/image-names.ts'
import { isRtf } from '../../rtf/is-rtf.ts'
import { makeElement } from '../../xml/make-element.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import type { DocxSource, Story } from '../docx-source.ts'
import { FieldStack } from '../fields/field-stack.ts'
import { ListMap } from '../numbering/list-map.ts'
import { NumberCounter } from '../numbering/number-counter.ts'
import { openSource } from '../open-source.ts'

/** Text from another file, with what it is to be read with. */
export interface EmbeddedText {
  readonly body: XmlElement
  readonly source: DocxSource
  readonly story: Story
}

/** Both are there once `loadReadersOfEmbedded` is done. Without it, only Word files are read. */
let openRtf: typeof import('../../rtf/open-rtf.ts').openRtf | undefined
let readText: typeof import('../../text/read-text.ts').readText | undefined

const stories = new Set(['header', 'footer', 'footnotes', 'endnotes'])

/**
 * To be called before a text is read. Hardly any text takes over others, so what reads those loads only for one that does.
 * All readers load then, since only the bytes tell what a file is, and a Word file may take over others in turn.
 */
export async function loadReadersOfEmbedded(file: OfficePackage): Promise<void> {
  const ofText = file.relationshipsOf(file.mainPart)
  // Texts of other formats have thousands of headers that all share these relationships.
  const all = new Set([ofText])
  for (const { type, target, external } of ofText.values()) {
    if (!external && stories.has(type)) all.add(file.relationshipsOf(target))
  }
  const takesOver = [...all].some(relationships =>
    [...relationships.values()].some(({ type, external }) => type === 'aFChunk' && !external),
  )
  if (!takesOver) return
  const [text, rtf] = await Promise.all([
    import('../../text/read-text.ts'),
    import('../../rtf/open-rtf.ts'),
  ])
  readText = text.readText
  openRtf = rtf.openRtf
}

/** Files within one text that are read. Opening one takes time even when little is in it. */
const mostFiles = 200

/**
 * Reads the file that a `w:altChunk` puts in its place: another Word file, an RTF text, a web page or a plain text.
 * Office programs take it over into the document when they save it next.
 */
export function readEmbedded(
  element: XmlElement,
  source: DocxSource,
  story: Story,
): EmbeddedText | undefined {
  const relationship = story.relationships.get(element.attributes['r:id'] ?? '')
  if (!relationship || relationship.external || source.embedded.count >= mostFiles) return undefined
  const budget = source.package.budget.inner
  if (budget.isSpent) return undefined
  source.embedded.count++
  const { target } = relationship
  try {
    const bytes = source.package.readBytes(target)
    if (!bytes) return undefined
    if (isZip(bytes)) return readDocument(openPackage(bytes, budget), source)
    if (isRtf(bytes)) return openRtf && readDocument(openRtf(bytes, budget), source)
    if (!readText) return undefined
    const file = new BuiltDocument(budget)
    const { body } = readText(bytes, file, budget, target)
    if (file.relationshipsOf(file.mainPart).size === 0) return { body, source, story }
    // Its pictures are its own, but it looks like the text around it.
    const styles = findRelated(story.relationships, 'styles')
    const look = styles === undefined ? undefined : source.package.readXml(styles)
    if (look) file.addBeside('styles', look)
    file.add(file.mainPart, makeElement('w:document', {}, [body]))
    return readDocument(file, source)
  } catch (error) {
    console.warn(`"${target}" can't be read.`, error)
    return undefined
  }
}

function readDocument(file: OfficePackage, outer: DocxSource): EmbeddedText | undefined {
  const part = file.mainPart
  const body = childElement(file.readXml(part), 'w:body')
  if (!body) return undefined
  const images: DrawnImages = {
    nameOf: picture => outer.images.nameOf(picture, file),
    nameOfDrawing: svg => outer.images.nameOfDrawing(svg),
  }
  const source = openSource(file, images, part, outer, outer)
  const lists = new ListMap(`embedded${outer.embedded.count}-`)
  outer.embedded.documents.push({ source, part, lists })
  const relationships = file.relationshipsOf(part)
  const counter = new NumberCounter()
  const fields = new FieldStack()
  const story: Story = { kind: 'body', relationships, lists, counter, fields }
  return { body, source, story }
}
