import type { NodeJson } from '../document-json.ts'
import { childrenNamed } from '../xml/xml-element.ts'
import type { DocxSource, Frame, Story } from './docx-source.ts'
import type { NoteKind } from './notes.ts'
import type { ListMap } from './numbering/list-map.ts'
import { StoryReader } from './story-reader.ts'
import { FieldStack } from './text/field-stack.ts'

/** The notes that the text refers to, below a line at its end: footnotes, then endnotes. */
export function readNotes(source: DocxSource, documentPart: string, lists: ListMap): NodeJson[] {
  const blocks = (['footnote', 'endnote'] as const).flatMap(kind =>
    readKind(kind, source, documentPart, lists),
  )
  return blocks.length > 0 ? [{ type: 'horizontal_rule' }, ...blocks] : []
}

function readKind(
  kind: NoteKind,
  source: DocxSource,
  documentPart: string,
  lists: ListMap,
): NodeJson[] {
  const notes = source.notes.of(kind)
  if (notes.length === 0) return []
  const relationships = [...source.package.relationshipsOf(documentPart).values()]
  const part = relationships.find(({ type }) => type === `${kind}s`)?.target
  const root = part === undefined ? undefined : source.package.readXml(part)
  if (part === undefined || !root) return []
  const byId = new Map(
    childrenNamed(root, `w:${kind}`).map(element => [element.attributes['w:id'] ?? '', element]),
  )
  const own = source.package.relationshipsOf(part)
  const frame: Frame = { width: source.page.contentWidth, depth: 0, isBody: false }
  return notes.flatMap(({ id, number }) => {
    const element = byId.get(id)
    if (!element) return []
    const story: Story = {
      kind: 'note',
      relationships: own,
      lists,
      fields: new FieldStack(),
      noteNumber: number,
    }
    return new StoryReader(source, story).read(element, frame)
  })
}
