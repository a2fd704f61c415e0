import type { CommentStore } from '#office/model/comments/comment-store.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import type { SetNodeAttrsStep } from './attr-steps.ts'
import { changeNodesBetween } from './change-nodes-between.ts'
import type { MarkStep } from './mark-steps.ts'
import { Step } from './step.ts'

// A change of a long text takes a step for each of its paragraphs, or more. If each made a document of its own, all of them
// would go through all paragraphs, and twice the text would take four times as long. So the first makes the whole change.

/** The steps, which are for different nodes, ready to be applied to this document one after the other. */
export function joinAttrSteps(
  steps: readonly SetNodeAttrsStep[],
  doc: RootNode,
  commentStore: CommentStore,
): readonly Step[] {
  if (steps.length < 2) return steps
  const byPos = new Map(steps.map(step => [step.pos, step]))
  const { from, to } = spanOf(
    steps.map(({ pos }) => ({ from: pos, to: pos + doc.nodeAt(pos)!.nodeSize })),
  )
  const change = (node: Node, pos: number) => byPos.get(pos)?.changeNode(node, commentStore) ?? node
  Step.join(steps, doc, changeNodesBetween(doc, from, to, change, { skipInlineContent: false }))
  return steps
}

/** The same for steps that all add marks, or all remove some. */
export function joinMarkSteps(steps: readonly MarkStep[], doc: RootNode): readonly Step[] {
  if (steps.length < 2) return steps
  const waiting = steps.toSorted((a, b) => b.from - a.from)
  let current: MarkStep[] = []
  const change = (node: Node, pos: number) => {
    if (!node.isInline) return node
    if (current.some(step => step.to <= pos)) current = current.filter(step => step.to > pos)
    while (waiting.length > 0 && waiting.at(-1)!.from <= pos) current.push(waiting.pop()!)
    return current.reduce((changed, step) => step.changeMarks(changed, pos, doc), node)
  }
  const { from, to } = spanOf(steps)
  Step.join(steps, doc, changeNodesBetween(doc, from, to, change))
  return steps
}

interface Range {
  readonly from: number
  readonly to: number
}

function spanOf(ranges: readonly Range[]): Range {
  return {
    from: ranges.reduce((first, { from }) => Math.min(first, from), Infinity),
    to: ranges.reduce((last, { to }) => Math.max(last, to), 0),
  }
}
