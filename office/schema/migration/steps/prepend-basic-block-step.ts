import { ReplacePosMap } from '#office/model/maps/replace-pos-map.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import { MigrationStep } from './migration-step.ts'

/** Gives every place for text a first block that the cursor can stand in. */
export abstract class PrependBasicBlockStep extends MigrationStep {
  protected abstract shouldStartWithBasicBlock(node: Node): boolean

  #findStarts(doc: RootNode): readonly number[] {
    const starts: number[] = []
    doc.descendants((node, pos) => {
      const isMissing = !node.firstChild?.type.group.includes('basic_block')
      if (isMissing && this.shouldStartWithBasicBlock(node)) starts.push(pos + 1)
    })
    return starts
  }

  override applyMigration(doc: RootNode): RootNode {
    const starts = this.#findStarts(doc)
    // The text's own first block comes before those of its cells and headers: many replacements are made in one batch,
    // which wouldn't move the sections of the text along with its blocks.
    const ownStarts = starts.filter(pos => doc.resolve(pos).depth === 1)
    if (ownStarts.length === 0) return this.#prepend(doc, starts)
    const begun = this.#prepend(doc, ownStarts)
    return this.#prepend(begun, this.#findStarts(begun))
  }

  #prepend(doc: RootNode, starts: readonly number[]): RootNode {
    const paragraph = doc.schema.nodeType('paragraph')
    return this.performReplacement(doc, starts, (_doc, pos) => ({
      from: pos,
      to: pos,
      slice: Slice.from(paragraph.createFilled()),
    }))
  }

  override getMigrationPosMap(doc: RootNode): ReplacePosMap {
    const { nodeSize } = doc.schema.nodeType('paragraph').createFilled()
    const ranges: number[] = []
    for (const pos of this.#findStarts(doc)) ReplacePosMap.appendRange(ranges, pos, 0, nodeSize)
    return ReplacePosMap.create(ranges)
  }
}

const containers: readonly string[] = [
  'edit_area',
  'header',
  'footer',
  'table_cell',
  'navigation',
  'list_item',
]

export class DocumentPrependBasicBlockStep extends PrependBasicBlockStep {
  protected override shouldStartWithBasicBlock({ name }: Node): boolean {
    return containers.includes(name)
  }
}

DocumentPrependBasicBlockStep.register('documentPrependBasicBlock')
