import { BuiltPackage } from '../../container/built-package.ts'
import type { OfficePackage } from '../../container/office-package.ts'
import { makeElement } from '../../xml/make-element.ts'
import { descendant, type XmlElement } from '../../xml/xml-element.ts'
import { Media } from '../media.ts'
import { OdfStyles } from '../odf-styles.ts'
import { ListNumbering } from './list-styles.ts'
import { makeSection, type PageTextKind } from './page-layouts.ts'
import { type TextParts, TextWriter } from './text-writer.ts'

const documentPart = 'word/document.xml'

/** Brings an OpenDocument text into the parts of a modern Word file. */
export function openText(source: OfficePackage, content: XmlElement): OfficePackage {
  const look = source.readXml('styles.xml')
  const file = new BuiltPackage(documentPart, source.budget)
  // Both parts call their own styles by the same names.
  const styles = new OdfStyles([look, content])
  const pageStyles = new OdfStyles([look])
  const lists = new ListNumbering(styles)
  const media = new Media(source, file)
  const notes = { footnote: [] as XmlElement[], endnote: [] as XmlElement[] }
  let partCount = 0
  let hasEvenPages = false

  const partsOf = (part: string): TextParts => ({
    ...media.partsOf(part),
    addNote: (kind, blocks) => {
      notes[kind].push(makeElement(`w:${kind}`, { 'w:id': notes[kind].length + 1 }, blocks))
      return notes[kind].length
    },
  })
  const addPageText = (kind: PageTextKind, text: XmlElement): string => {
    hasEvenPages ||= text.name.endsWith('-left')
    const target = `word/${kind}${++partCount}.xml`
    const writer = new TextWriter(pageStyles, new ListNumbering(pageStyles), partsOf(target))
    const root = makeElement(kind === 'header' ? 'w:hdr' : 'w:ftr', {}, writer.write(text))
    file.add(target, root)
    return file.relate(documentPart, { type: kind, target, external: false })
  }

  let master: string | undefined
  const writer = new TextWriter(styles, lists, partsOf(documentPart), (next, isFirst) => {
    const former = master
    master = next
    return isFirst ? undefined : makeSection(former, pageStyles, addPageText)
  })
  const text = descendant(content, 'office:body', 'office:text')
  if (!text) throw new Error('The file holds no text.')
  const blocks = writer.write(text)
  const body = makeElement('w:body', {}, [...blocks, makeSection(master, pageStyles, addPageText)])
  file.add(documentPart, makeElement('w:document', {}, [body]))
  const addPart = (type: string, root: XmlElement) => {
    const target = `word/${type}.xml`
    file.add(target, root)
    file.relate(documentPart, { type, target, external: false })
  }
  addPart('numbering', lists.makePart())
  if (hasEvenPages) {
    addPart('settings', makeElement('w:settings', {}, [makeElement('w:evenAndOddHeaders')]))
  }
  addPart('footnotes', makeElement('w:footnotes', {}, notes.footnote))
  addPart('endnotes', makeElement('w:endnotes', {}, notes.endnote))
  return file
}
