import { partitionPoint } from '#common/partition-point.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { ColumnSection } from '#office/schema/containers/column-sections.ts'
import { readOffset } from '#office/view/core/pm-element/element-kinds.ts'
import { peekRecord } from '#office/view/core/pm-element/element-record.ts'

/** The section with several columns that a block of the text belongs to, if it does. */
export function findColumns(block: Element): ColumnSection | undefined {
  const area = areaOf(block)
  const sections = area && sectionsIn(area)
  if (!sections) return undefined
  const { index } = area.findIndex(readOffset(block) ?? 0)
  const section = sections[partitionPoint(sections, ({ end }) => end <= index)]
  return section && section.block <= index ? section : undefined
}

/** Whether all of the section is drawn that the block belongs to. */
export function isSectionDrawn(block: Element, { end }: ColumnSection): boolean {
  const area = areaOf(block)
  // Blocks are drawn in order: once the one behind the section is there, all before it are. At the text's end, its last one tells.
  return Boolean((area?.maybeChild(end) ?? area?.maybeChild(end - 1))?.dom)
}

/** Those that belong to the section, from the first one on. */
export function* blocksIn(
  section: ColumnSection,
  blocks: Iterable<Element>,
): Generator<Element, void> {
  for (const block of blocks) {
    if (findColumns(block) !== section) return
    yield block
  }
}

const areaOf = (block: Element): Node | undefined =>
  peekRecord(block)?.node?.getState<Node>('parent')

const sectionsIn = ({ attrs }: Node): readonly ColumnSection[] | undefined =>
  attrs.columnSections as readonly ColumnSection[] | undefined
