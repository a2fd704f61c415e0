import type { Mappable } from '#office/model/maps/mappable.ts'
import type { Mark } from '#office/model/marks/mark.ts'
import type { MarkJson } from '#office/model/marks/mark-json.ts'
import type { MarkType } from '#office/model/marks/mark-type.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import { changeNodesBetween } from './change-nodes-between.ts'
import { Step, type StepJson } from './step.ts'

/**
 * A change of the marks of all inline content in a range. Whoever makes one sees to it that the whole
 * range lacks the mark, or has it: only then does the inverse give back what was there.
 */
export abstract class MarkStep extends Step {
  readonly from: number
  readonly to: number
  readonly mark: Mark

  constructor(from: number, to: number, mark: Mark) {
    super()
    this.from = from
    this.to = to
    this.mark = mark
  }

  static override fromJSON(schema: Schema, json: StepJson): Step {
    return this.create(json.from, json.to, schema.markFromJSON(json.mark as MarkJson))
  }

  /** `pos` is the place of the inline node. */
  abstract changeMarks(node: Node, pos: number, doc: RootNode): Node

  protected override doApply(doc: RootNode): RootNode {
    return changeNodesBetween(doc, this.from, this.to, (node, pos) =>
      node.isInline ? this.changeMarks(node, pos, doc) : node,
    )
  }

  protected override doMap(mapping: Mappable): Step | null {
    const { from, to, deleted } = mapping.mapRange(this.from, this.to)
    return deleted || from >= to ? null : this.with({ from, to })
  }
}

/** Whether the inline node at, or around, the position may have marks of the type where it stands. */
export function allowsMarkAt(doc: RootNode, pos: number, type: MarkType): boolean {
  const $pos = doc.resolveNoCache(pos)
  return $pos.parent.contentMatchAt($pos.index() + 1)?.allowsMark(type) ?? false
}

export class AddMarkStep extends MarkStep {
  override changeMarks(node: Node, pos: number, doc: RootNode): Node {
    const isAllowed = allowsMarkAt(doc, pos, this.mark.type)
    return isAllowed ? node.mark(this.mark.addToSet(node.marksRaw)) : node
  }

  protected override doInvert(): Step {
    return new RemoveMarkStep(this.from, this.to, this.mark)
  }
}

export class RemoveMarkStep extends MarkStep {
  override changeMarks(node: Node): Node {
    return node.mark(this.mark.removeFromSet(node.marksRaw))
  }

  protected override doInvert(): Step {
    return new AddMarkStep(this.from, this.to, this.mark)
  }
}

AddMarkStep.register('addMark')
RemoveMarkStep.register('removeMark')
