import { Media } from '../art/media.ts'
import { attempt } from '../attempt.ts'
import { BuiltDocument } from '../container/built-document.ts'
import type { OfficePackage } from '../container/office-package.ts'
import type { ReadingBudget } from '../container/reading-budget.ts'
import type { StreamFile } from '../container/stream-file.ts'
import { programPart } from '../orders-by-runs.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import type { DocSource } from './doc-source.ts'
import { DocumentHead, type TableName } from './document-head.ts'
import { DocumentText } from './document-text.ts'
import { FloatingShapes } from './floating-shapes.ts'
import { readFontNames } from './font-names.ts'
import { readTextRuns } from './format-runs.ts'
import { Formats } from './formats.ts'
import { addHeaders, numberHeaders } from './header-parts.ts'
import { withHead } from './lost-head.ts'
import { placesOf, readNotes } from './notes.ts'
import { addNotes } from './notes-parts.ts'
import { readNumbering } from './numbering-part.ts'
import { ObjectPictures } from './object-pictures.ts'
import { OlderCharacters } from './older-characters.ts'
import { OlderShapes } from './older-shapes.ts'
import { readPageColor } from './page-color.ts'
import { readSections } from './section-properties.ts'
import { readSettings, showsPageColor } from './settings-part.ts'
import { type ChartAdder, StoredCharts } from './stored-charts.ts'
import { StoryWriter } from './story-writer.ts'
import { Styles } from './styles.ts'
import { writeStyles } from './styles-part.ts'
import { readTextMarks } from './text-marks.ts'

/**
 * Brings a Word file of 1993 to 2003 into the parts of a modern one. Throws for other files, and for
 * those that need a password. `addChart` reads the charts of another program, where the file has some.
 */
export function openDoc(
  streams: StreamFile,
  budget: ReadingBudget,
  addChart?: ChartAdder,
): OfficePackage {
  const head = new DocumentHead(withHead(streams, budget))
  const file = new BuiltDocument(budget)
  const fonts = attempt('The list of fonts', () => readFontNames(head)) ?? []
  const styles = new Styles(head, fonts)
  file.addBeside('styles', writeStyles(styles, head, fonts))
  const numbering = attempt('The lists', () => readNumbering(head, fonts))
  if (numbering) file.addBeside('numbering', numbering)
  const settings = head.table('settings')
  const pageColor = attempt('The colour of its pages', () =>
    showsPageColor(settings) ? readPageColor(head.table('drawings')) : undefined,
  )
  file.addBeside('settings', readSettings(head, pageColor !== undefined))
  // Has each run laid out in its own direction (`ordersByRuns`), of which older files say nothing.
  if (!head.isOlder) file.add(programPart, makeElement('Properties'))

  const media = new Media(file)
  // What other programs made, each in a folder named by its number.
  const folder = streams.folder('ObjectPool')
  const source = {
    ...readSource(head, styles, media, budget),
    charts: addChart && new StoredCharts(folder, file, addChart),
    objects: new ObjectPictures(folder, media),
  }
  // The sections come first, with the texts of their headers. Then the text itself can say where each of them ends.
  const sections = writeSections(source, file)
  const last = sections.pop()
  const withSections = { ...source, sections: new Map(sections.map(one => [one.end, one.element])) }
  attempt('Notes', () => addNotes(withSections, file))
  const blocks = new StoryWriter(withSections, file.mainPart).write(head.stories.body)
  const boxes = attempt('Boxes without a place', () => writeLostBoxes(source, file.mainPart)) ?? []
  file.addText([...blocks, ...boxes, ...(last ? [last.element] : [])], pageColor)
  return file
}

/** The texts of boxes, which stand behind the body where a table is lost that says what holds them, and where. */
function writeLostBoxes(source: DocSource, part: string): XmlElement[] {
  const { head, text, formats } = source
  const { body, boxes } = head.stories
  const isLost = (table: TableName) =>
    head.placeOf(table).length > 0 && head.table(table).length === 0
  if (boxes.from === boxes.to || !(['drawings', 'shapes', 'boxTexts'] as const).some(isLost)) {
    return []
  }
  // Nothing tells which text belongs to a box that was deleted.
  const holders = placesOf('\u0008', text.text, body)
  if (holders.some(at => formats.charactersAt(at, 0).format.isDeleted)) return []
  return new StoryWriter({ ...source, shapes: undefined }, part).write(boxes)
}

function readSource(
  head: DocumentHead,
  styles: Styles,
  media: Media,
  budget: ReadingBudget,
): Omit<DocSource, 'charts' | 'objects'> {
  const runs = readTextRuns(head, budget)
  const older = head.isOlder ? new OlderCharacters(head, styles, runs) : undefined
  const text = new DocumentText(head, budget, older)
  const formats = new Formats(head, text, styles, runs, budget)
  const notes = readNotes(head, text, formats)
  return {
    head,
    text,
    formats,
    media,
    notes,
    marks: attempt('Notes and bookmarks', () => readTextMarks(head, notes)) ?? {
      signs: new Map(),
      between: [],
    },
    shapes: attempt('The drawings', () =>
      head.isOlder ? new OlderShapes(head, budget) : new FloatingShapes(head, media, budget),
    ),
    sections: new Map(),
    budget,
  }
}

/** The properties of each section, with headers and footers that are parts of the file. */
function writeSections(
  source: DocSource,
  file: BuiltDocument,
): { end: number; element: XmlElement }[] {
  const sections = readSections(source.head)
  const headers = numberHeaders(source.head, sections)
  let inherited: readonly XmlElement[] = []
  return sections.map(({ end, properties }, index) => {
    const own = attempt('Headers', () => addHeaders(source, file, headers[index]!)) ?? []
    const references = [
      ...inherited.filter(one => !own.some(other => isSameKind(one, other))),
      ...own,
    ]
    // A section without any text is none in the new file, but those after it have its headers.
    inherited = end === (sections[index - 1]?.end ?? 0) ? references : []
    return { end, element: makeElement('w:sectPr', {}, [...references, ...properties]) }
  })
}

const isSameKind = (one: XmlElement, other: XmlElement): boolean =>
  one.name === other.name && one.attributes['w:type'] === other.attributes['w:type']
