import { Media } from '../art/media.ts'
import { attempt } from '../attempt.ts'
import { BuiltPackage } from '../container/built-package.ts'
import type { OfficePackage } from '../container/office-package.ts'
import type { ReadingBudget } from '../container/reading-budget.ts'
import type { StreamFile } from '../container/stream-file.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import type { DocSource } from './doc-source.ts'
import { DocumentHead } from './document-head.ts'
import { DocumentText } from './document-text.ts'
import { FloatingShapes } from './floating-shapes.ts'
import { readFontNames } from './font-names.ts'
import { Formats } from './formats.ts'
import { addHeaders, numberHeaders } from './header-parts.ts'
import { addNotes } from './notes-parts.ts'
import { readNumbering } from './numbering-part.ts'
import { OlderCharacters } from './older-characters.ts'
import { OlderShapes } from './older-shapes.ts'
import { readSections } from './section-properties.ts'
import { readSettings } from './settings-part.ts'
import { StoryWriter } from './story-writer.ts'
import { readStyles } from './styles-part.ts'
import { readTextMarks } from './text-marks.ts'

const documentPart = 'word/document.xml'

/**
 * Brings a Word file of 1993 to 2003 into the parts of a modern one. Throws for other files, and for
 * those that need a password.
 */
export function openDoc(streams: StreamFile, budget: ReadingBudget): OfficePackage {
  const head = new DocumentHead(streams)
  const file = new BuiltPackage(documentPart, budget)
  const add = (type: string, content: XmlElement | undefined) => {
    if (!content) return
    const target = `word/${type}.xml`
    file.add(target, content)
    file.relate(documentPart, { type, target, external: false })
  }

  const fonts = attempt('The list of fonts', () => readFontNames(head)) ?? []
  const styles = readStyles(head, fonts)
  const older = head.isOlder ? new OlderCharacters(head, styles, budget) : undefined
  const text = new DocumentText(head, budget, older)
  add('styles', styles.part)
  add(
    'numbering',
    attempt('The lists', () => readNumbering(head, fonts)),
  )
  add('settings', readSettings(head.table('settings')))

  const media = new Media(file)
  const sections = new Map<number, XmlElement>()
  const source: DocSource = {
    head,
    text,
    formats: new Formats(head, text, fonts, styles, budget),
    media,
    marks: attempt('Notes and bookmarks', () => readTextMarks(head)) ?? {
      signs: new Map(),
      between: [],
    },
    shapes: attempt('The drawings', () =>
      head.isOlder ? new OlderShapes(head, budget) : new FloatingShapes(head, media, budget),
    ),
    sections,
    budget,
  }
  const stored = readSections(head)
  const headers = numberHeaders(head, stored)
  const all = stored.map(({ end, properties }, index) => {
    const references = attempt('Headers', () =>
      addHeaders(source, file, documentPart, headers[index]!),
    )
    return { end, element: makeElement('w:sectPr', {}, [...(references ?? []), ...properties]) }
  })
  const last = all.pop()
  for (const { end, element } of all) sections.set(end, element)
  attempt('Notes', () => addNotes(source, file, documentPart))

  const blocks = new StoryWriter(source, documentPart).write(head.stories.body)
  const body = makeElement('w:body', {}, [...blocks, ...(last ? [last.element] : [])])
  file.add(documentPart, makeElement('w:document', {}, [body]))
  return file
}
