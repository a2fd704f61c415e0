import { own } from '#common/own.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { MigrationStep } from './migration-step.ts'
import { replaceNodeAt } from './node-replacement.ts'

/** The style of a paragraph mark was called `textMark`. */
export class RenameTextMarksStep extends MigrationStep {
  /** No position changes, so all can be replaced at once, however few there are. */
  override shouldBatchReplacement(): boolean {
    return true
  }

  override applyMigration(doc: RootNode): RootNode {
    const positions: number[] = []
    doc.descendants((node, pos) => {
      const isNamedOld = own(node.attrs, 'textMark') != null && own(node.attrs, 'textMarks') == null
      if (isNamedOld && node.is('isMarksBlock')) positions.push(pos)
    })
    return this.performReplacement(doc, positions, (current, pos) =>
      replaceNodeAt(current, pos, node =>
        node.copyWithAttrs({ textMarks: node.attrs.textMark, textMark: null }),
      ),
    )
  }
}

RenameTextMarksStep.register('renameTextMarks')
