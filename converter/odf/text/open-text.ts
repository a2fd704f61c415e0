import { BuiltPackage } from '../../container/built-package.ts'
import type { OfficePackage } from '../../container/office-package.ts'
import { makeSettings } from '../../text-settings.ts'
import { makeElement } from '../../xml/make-element.ts'
import { descendant, type XmlElement } from '../../xml/xml-element.ts'
import { usualDrawingLook } from '../drawing/usual-look.ts'
import { readTwips, usualFontSize } from '../lengths.ts'
import { Media } from '../media.ts'
import { OdfStyles } from '../odf-styles.ts'
import { Annotations } from './annotations.ts'
import { makeRoom } from './empty-room.ts'
import { ListNumbering } from './list-styles.ts'
import { makeSection, masterAfterTitle, type PageTextKind, roomAboveTitle } from './page-layouts.ts'
import { readParagraphSpaces } from './paragraph-spaces.ts'
import { makeRunProperties } from './run-properties.ts'
import { type TextParts, TextWriter } from './text-writer.ts'

const documentPart = 'word/document.xml'

/** Brings an OpenDocument text into the parts of a modern Word file. */
export function openText(source: OfficePackage, content: XmlElement): OfficePackage {
  const look = source.readXml('styles.xml')
  const file = new BuiltPackage(documentPart, source.budget)
  // Both parts call their own styles by the same names.
  const usual = usualDrawingLook(source)
  const styles = new OdfStyles([look, content], usual)
  const pageStyles = new OdfStyles([look], usual)
  const lists = new ListNumbering(styles)
  const spaces = readParagraphSpaces(source.readXml('settings.xml'))
  const media = new Media(source, file)
  const notes = { footnote: [] as XmlElement[], endnote: [] as XmlElement[] }
  let partCount = 0
  let hasEvenPages = false

  const partsOf = (part: string): TextParts => ({
    ...media.partsOf(part),
    spaces,
    plainColorOf: path => media.plainColorOf(path),
    addNote: (kind, blocks) => {
      notes[kind].push(makeElement(`w:${kind}`, { 'w:id': notes[kind].length + 1 }, blocks))
      return notes[kind].length
    },
  })
  const pageTexts = new Map<XmlElement, string>()
  const addPageText = (kind: PageTextKind, text: XmlElement): string => {
    const known = pageTexts.get(text)
    if (known !== undefined) return known
    hasEvenPages ||= text.name.endsWith('-left')
    const target = `word/${kind}${++partCount}.xml`
    const writer = new TextWriter(pageStyles, new ListNumbering(pageStyles), partsOf(target))
    const root = makeElement(kind === 'header' ? 'w:hdr' : 'w:ftr', {}, writer.write(text))
    file.add(target, root)
    const id = file.relate(documentPart, { type: kind, target, external: false })
    pageTexts.set(text, id)
    return id
  }

  let master: string | undefined
  let firstNumber: number | undefined
  let titleRoom: number | undefined
  const endPages = (ended: string | undefined, isAlone = false) => {
    titleRoom ??= isAlone ? 0 : roomAboveTitle(ended, pageStyles)
    return makeSection(ended, pageStyles, addPageText, { firstNumber, isAlone })
  }
  const text = descendant(content, 'office:body', 'office:text')
  if (!text) throw new Error('The file holds no text.')
  const annotations = new Annotations(text)
  const parts = { ...partsOf(documentPart), annotations }
  const writer = new TextWriter(styles, lists, parts, turn => {
    const { master: named, isFirst, endsTitle, number } = turn
    const afterTitle = isFirst || !endsTitle ? undefined : masterAfterTitle(master, pageStyles)
    const next = named ?? afterTitle
    if (next === undefined) return undefined
    const ended = isFirst ? undefined : endPages(master, afterTitle !== undefined)
    master = next
    firstNumber = number
    return ended
  })
  const blocks = writer.write(text)
  const last = endPages(master)
  const body = makeElement('w:body', {}, [...makeRoom(titleRoom ?? 0), ...blocks, last])
  file.add(documentPart, makeElement('w:document', {}, [body]))
  const addPart = (type: string, root: XmlElement) => {
    const target = `word/${type}.xml`
    file.add(target, root)
    file.relate(documentPart, { type, target, external: false })
  }
  addPart('styles', makeStyles(styles))
  addPart('numbering', lists.makePart(media.partsOf('word/numbering.xml').addPicture))
  addPart(
    'settings',
    makeSettings({
      tabStep: readTwips(styles.propertiesOf('paragraph', '').get('style:tab-stop-distance')),
      hasEvenPages,
      joinsSpaces: spaces.areJoined,
      endsBelowBreaks: false,
    }),
  )
  addPart('comments', annotations.makePart())
  addPart('footnotes', makeElement('w:footnotes', {}, notes.footnote))
  addPart('endnotes', makeElement('w:endnotes', {}, notes.endnote))
  return file
}

/** The font of ordinary paragraphs is that of the document, which counts wherever nothing is written. */
function makeStyles(styles: OdfStyles): XmlElement {
  const usual = styles.propertiesOf('paragraph', 'Standard')
  const own = [...usual].filter(([name]) => /font-(?:name|family|size)/.test(name))
  const font = new Map([['fo:font-size', `${usualFontSize}pt`], ...own])
  const defaults = makeElement('w:rPrDefault', {}, [makeRunProperties(font, styles)])
  return makeElement('w:styles', {}, [makeElement('w:docDefaults', {}, [defaults])])
}
