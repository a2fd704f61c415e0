import { BuiltPackage } from '../container/built-package.ts'
import type { OfficePackage } from '../container/office-package.ts'
import type { ReadingBudget } from '../container/reading-budget.ts'
import { makeSettings } from '../text-settings.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import { type RtfParts, RtfReader } from './rtf-reader.ts'
import { scanRtf } from './scan-rtf.ts'

const documentPart = 'word/document.xml'

/** Brings an RTF file into the parts of a modern Word file. */
export function openRtf(bytes: Uint8Array, budget: ReadingBudget): OfficePackage {
  const file = new BuiltPackage(documentPart, budget)
  const notes = { footnote: [] as XmlElement[], endnote: [] as XmlElement[] }
  const comments: XmlElement[] = []
  let partCount = 0
  const addPart = (type: string, content: XmlElement, target = `word/${type}.xml`): string => {
    file.add(target, content)
    // Pictures in it were named before the part was there.
    file.shareRelationships(documentPart, target)
    return file.relate(documentPart, { type, target, external: false })
  }
  const parts: RtfParts = {
    addPageText: (kind, blocks) =>
      addPart(
        kind,
        makeElement(kind === 'header' ? 'w:hdr' : 'w:ftr', {}, blocks),
        `word/${kind}${++partCount}.xml`,
      ),
    addNote: (kind, blocks) => {
      const all = notes[kind]
      all.push(makeElement(`w:${kind}`, { 'w:id': all.length + 1 }, blocks))
      return all.length
    },
    addComment: ({ id, author, date }, blocks) => {
      const about = { 'w:id': id, 'w:author': author, 'w:date': date }
      comments.push(makeElement('w:comment', about, blocks))
    },
    addPicture: ({ bytes: content, extension }) => {
      const target = `word/media/image${++partCount}.${extension}`
      file.add(target, content)
      return file.relate(documentPart, { type: 'image', target, external: false })
    },
  }
  const reader = new RtfReader(parts, budget)
  scanRtf(bytes, reader, budget)
  const body = makeElement('w:body', {}, reader.finish())
  file.add(documentPart, makeElement('w:document', {}, [body]))
  const usual = makeElement('w:rPrDefault', {}, [reader.usualFont])
  addPart('styles', makeElement('w:styles', {}, [makeElement('w:docDefaults', {}, [usual])]))
  addPart(
    'numbering',
    makeElement('w:numbering', {}, [
      ...reader.lists.makeDefinitions(reader.fonts),
      ...reader.numbers.makeNumbers(),
    ]),
  )
  addPart('settings', makeSettings(reader))
  if (comments.length > 0) addPart('comments', makeElement('w:comments', {}, comments))
  for (const kind of ['footnote', 'endnote'] as const) {
    if (notes[kind].length > 0) addPart(`${kind}s`, makeElement(`w:${kind}s`, {}, notes[kind]))
  }
  return file
}
