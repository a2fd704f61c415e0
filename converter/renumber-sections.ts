import type { ColumnSectionJson, NodeJson, PageSectionJson } from './document-json.ts'

/**
 * Sections name the blocks of a text by index. When blocks have moved, `places` has the new index of each by its old one, and the
 * new count at the end.
 */
export function renumberSections(document: NodeJson, places: readonly number[]): void {
  const follow = (border: number) => places[border]!
  for (const { type, attrs } of document.content ?? []) {
    if (type === 'edit_area' && attrs?.columnSections) {
      const sections = attrs.columnSections as readonly ColumnSectionJson[]
      attrs.columnSections = sections.map(section => ({
        ...section,
        block: follow(section.block),
        end: follow(section.end),
      }))
    }
    if (type === 'page_decorate' && attrs?.sections) {
      const sections = attrs.sections as readonly PageSectionJson[]
      attrs.sections = sections.map(section => ({ ...section, block: follow(section.block) }))
    }
  }
}
