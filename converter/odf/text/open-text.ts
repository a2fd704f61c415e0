import { BuiltPackage } from '../../container/built-package.ts'
import type { OfficePackage } from '../../container/office-package.ts'
import { makeElement } from '../../xml/make-element.ts'
import { descendant, type XmlElement } from '../../xml/xml-element.ts'
import { OdfStyles } from '../odf-styles.ts'
import { ListNumbering } from './list-styles.ts'
import { makeSection, type PageTextKind } from './page-layouts.ts'
import { type TextParts, TextWriter } from './text-writer.ts'

const documentPart = 'word/document.xml'

/** Brings an OpenDocument text into the parts of a modern Word file. */
export function openText(source: OfficePackage): OfficePackage {
  const content = source.readXml('content.xml')
  const look = source.readXml('styles.xml')
  const file = new BuiltPackage(documentPart, source.budget)
  // Both parts call their own styles by the same names.
  const styles = new OdfStyles([look, content])
  const pageStyles = new OdfStyles([look])
  const lists = new ListNumbering(styles)
  const notes = { footnote: [] as XmlElement[], endnote: [] as XmlElement[] }
  let partCount = 0

  const partsOf = (part: string): TextParts => ({
    addNote: (kind, blocks) => {
      notes[kind].push(makeElement(`w:${kind}`, { 'w:id': notes[kind].length + 1 }, blocks))
      return notes[kind].length
    },
    addPicture: path => {
      const target = path.replace(/^\.\//, '')
      const bytes = source.readBytes(target)
      if (!bytes) return undefined
      file.add(target, bytes)
      return file.relate(part, { type: 'image', target, external: false })
    },
    addLink: address => file.relate(part, { type: 'hyperlink', target: address, external: true }),
  })
  const addPageText = (kind: PageTextKind, text: XmlElement): string => {
    const target = `word/${kind}${++partCount}.xml`
    const writer = new TextWriter(pageStyles, new ListNumbering(pageStyles), partsOf(target))
    const root = makeElement(kind === 'header' ? 'w:hdr' : 'w:ftr', {}, writer.writeBlocks(text))
    file.add(target, root)
    return file.relate(documentPart, { type: kind, target, external: false })
  }

  let master: string | undefined
  const writer = new TextWriter(styles, lists, partsOf(documentPart), next => {
    const former = master
    master = next
    return former === undefined ? undefined : makeSection(former, pageStyles, addPageText)
  })
  const text = descendant(content, 'office:body', 'office:text')
  if (!text) throw new Error('The file holds no text.')
  const blocks = writer.writeBlocks(text)
  const body = makeElement('w:body', {}, [...blocks, makeSection(master, pageStyles, addPageText)])
  file.add(documentPart, makeElement('w:document', {}, [body]))
  const addPart = (type: string, root: XmlElement) => {
    const target = `word/${type}.xml`
    file.add(target, root)
    file.relate(documentPart, { type, target, external: false })
  }
  addPart('numbering', lists.makePart())
  addPart('footnotes', makeElement('w:footnotes', {}, notes.footnote))
  addPart('endnotes', makeElement('w:endnotes', {}, notes.endnote))
  return file
}
