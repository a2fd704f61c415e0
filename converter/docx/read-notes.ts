import { findRelated } from '../container/find-related.ts'
import type { OfficePackage } from '../container/office-package.ts'
import type { FootnoteReferenceJson, NodeJson } from '../document-json.ts'
import { parseXmlStart } from '../xml/parse-xml.ts'
import type { ElementTaker } from '../xml/tree-builder.ts'
import { childrenNamed, type XmlElement } from '../xml/xml-element.ts'
import type { DocxSource, Frame, Story } from './docx-source.ts'
import { FieldStack } from './fields/field-stack.ts'
import { type NoteKind, noteKinds } from './notes.ts'
import type { ListMap } from './numbering/list-map.ts'
import { NumberCounter } from './numbering/number-counter.ts'
import { StoryReader } from './story-reader.ts'

/** By their ids */
export type NoteBlocks = ReadonlyMap<string, readonly NodeJson[]>

/** The notes that the text refers to, below a line at its end. */
export function readNotes(
  source: DocxSource,
  documentPart: string,
  lists: ListMap,
  kinds: readonly NoteKind[] = noteKinds,
): NodeJson[] {
  const notes = kinds.flatMap(kind => [...readKind(kind, source, documentPart, lists).values()])
  return notes.length > 0 ? [{ type: 'horizontal_rule' }, ...notes.flat()] : []
}

export function readFootnotes(
  source: DocxSource,
  documentPart: string,
  lists: ListMap,
): NoteBlocks {
  return readKind('footnote', source, documentPart, lists)
}

/** Each footnote follows the first block that refers to it: its page shows both. Other blocks lose their references to it. */
export function withFootnotes(blocks: NodeJson[], notes: NoteBlocks): NodeJson[] {
  if (notes.size === 0) return blocks
  const left = new Set(notes.keys())
  return blocks.flatMap(block => {
    const own = takeReferences(block, left)
    return [block, ...own.flatMap(id => notes.get(id)!.map(part => markFootnote(part, id)))]
  })
}

function markFootnote(block: NodeJson, id: string): NodeJson {
  return { ...block, attrs: { ...block.attrs, footnote: id } }
}

/**
 * The ids of the notes that a block is the first to refer to, which are taken out of `left`. It loses its references to all
 * others.
 */
function takeReferences(block: NodeJson, left: Set<string>): readonly string[] {
  const taken: string[] = []
  const visit = ({ attrs, content }: NodeJson) => {
    const references = attrs?.footnotes as readonly FootnoteReferenceJson[] | undefined
    if (attrs && references) {
      const own: FootnoteReferenceJson[] = []
      for (const reference of references) if (left.delete(reference.id)) own.push(reference)
      attrs.footnotes = own
      for (const { id } of own) taken.push(id)
    }
    for (const child of content ?? []) visit(child)
  }
  visit(block)
  return taken
}

function readKind(
  kind: NoteKind,
  source: DocxSource,
  documentPart: string,
  lists: ListMap,
): NoteBlocks {
  const notes = source.notes.of(kind)
  if (notes.length === 0) return new Map()
  const part = findRelated(source.package.relationshipsOf(documentPart), `${kind}s`)
  const ids = notes.map(({ id }) => id)
  const root = part === undefined ? undefined : readUpTo(ids, `w:${kind}`, part, source.package)
  if (part === undefined || !root) return new Map()
  const byId = new Map(
    childrenNamed(root, `w:${kind}`).map(element => [element.attributes['w:id'] ?? '', element]),
  )
  const own = source.package.relationshipsOf(part)
  const { contentWidth: width, grid } = source.page
  const frame: Frame = { width, depth: 0, isBody: false, grid }
  const counter = new NumberCounter()
  const blocks = new Map<string, readonly NodeJson[]>()
  for (const note of notes) {
    const element = byId.get(note.id)
    if (!element) continue
    const story: Story = {
      kind: 'note',
      relationships: own,
      lists,
      counter,
      fields: new FieldStack(),
      note,
    }
    blocks.set(note.id, new StoryReader(source, story).read(element, frame))
  }
  return blocks
}

/** The first pages of a long text refer to few of them, which come first in most files. */
function readUpTo(
  ids: readonly string[],
  name: string,
  part: string,
  file: OfficePackage,
): XmlElement | undefined {
  const bytes = file.readBytes(part)
  const left = new Set(ids)
  const isLast: ElementTaker = (element, around) => {
    if (around.length !== 1 || element.name !== name) return false
    return left.delete(element.attributes['w:id'] ?? '') && left.size === 0
  }
  const start = bytes && parseXmlStart(bytes, isLast, Number.POSITIVE_INFINITY, file.budget)
  return start?.root ?? file.readXml(part)
}
