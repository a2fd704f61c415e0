import { BuiltPackage } from '../container/built-package.ts'
import type { OfficePackage } from '../container/office-package.ts'
import type { ReadingBudget } from '../container/reading-budget.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import { RtfReader } from './rtf-reader.ts'
import { scanRtf } from './scan-rtf.ts'
import { makeFonts } from './text/character-format.ts'

const documentPart = 'word/document.xml'

/** Brings an RTF file into the parts of a modern Word file. */
export function openRtf(bytes: Uint8Array, budget: ReadingBudget): OfficePackage {
  const file = new BuiltPackage(documentPart, budget)
  const notes: XmlElement[] = []
  let partCount = 0
  const addPart = (type: string, content: XmlElement, target = `word/${type}.xml`): string => {
    file.add(target, content)
    // Pictures in it were named before the part was there.
    file.shareRelationships(documentPart, target)
    return file.relate(documentPart, { type, target, external: false })
  }
  const reader = new RtfReader({
    addPageText: (kind, blocks) =>
      addPart(
        kind,
        makeElement(kind === 'header' ? 'w:hdr' : 'w:ftr', {}, blocks),
        `word/${kind}${++partCount}.xml`,
      ),
    addNote: (kind, blocks) => {
      notes.push(makeElement(`w:${kind}`, { 'w:id': notes.length + 1 }, blocks))
      return notes.length
    },
    addPicture: ({ bytes: content, extension }) => {
      const target = `word/media/image${++partCount}.${extension}`
      file.add(target, content)
      return file.relate(documentPart, { type: 'image', target, external: false })
    },
  })
  scanRtf(bytes, reader, budget)
  const body = makeElement('w:body', {}, reader.finish())
  file.add(documentPart, makeElement('w:document', {}, [body]))
  addPart('styles', makeStyles(reader.fonts.nameOf(reader.defaultFont)))
  addPart(
    'numbering',
    makeElement('w:numbering', {}, [
      ...reader.lists.makeDefinitions(reader.fonts),
      ...reader.numbers.makeNumbers(),
    ]),
  )
  addPart(
    'settings',
    makeElement('w:settings', {}, [
      reader.hasEvenPages ? makeElement('w:evenAndOddHeaders') : undefined,
    ]),
  )
  if (notes.length > 0) addPart('footnotes', makeElement('w:footnotes', {}, notes))
  return file
}

/** Where nothing else is said, text has 12 pt of the first font and stands line by line. */
function makeStyles(font = 'Times New Roman'): XmlElement {
  const size = makeElement('w:sz', { 'w:val': 24 })
  const properties = makeElement('w:rPr', {}, [makeFonts(font), size])
  return makeElement('w:styles', {}, [
    makeElement('w:docDefaults', {}, [makeElement('w:rPrDefault', {}, [properties])]),
  ])
}
