/*
 * Gathers the document's `Invisible` children into a single node right before the `EditArea`
 * child. The new document and the position map both start from `findMove`, so they agree on
 * whether anything moves and what does. A lone node is mapped as a shift, several as removals and
 * one insertion.
 */
import { ReplacePosMap } from '#office/model/maps/replace-pos-map.ts'
import { ShiftPosMap } from '#office/model/maps/shift-pos-map.ts'
import type { StepMap } from '#office/model/maps/step-map.ts'
import type { ChildRecord } from '#office/model/nodes/content-mixin.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import { MigrationStep } from './migration-step.ts'

interface InvisibleMove {
  readonly sources: readonly [ChildRecord, ...ChildRecord[]]
  /** the body, which they go before */
  readonly target: ChildRecord
}

/** Floating drawings all stand in one place, right before the body. */
export class MoveInvisiblePositionMigrationStep extends MigrationStep {
  override applyMigration(doc: RootNode): RootNode {
    const move = findMove(doc)
    if (!move) return doc
    const [first, ...others] = move.sources
    const drawings = move.sources.flatMap(({ node }) => node.childs)
    // A lone node moves as it is; several become a copy of the first with the drawings of all, in
    // document order.
    const joined = others.length > 0 ? first.node.copy(drawings) : first.node
    const children = doc.getContent().flatMap(child => {
      if (child === move.target.node) return [joined, child]
      return child.is('Invisible') ? [] : [child]
    })
    return doc.replaceAll(Slice.from(children))
  }

  override getMigrationPosMap(doc: RootNode): StepMap | null {
    const move = findMove(doc)
    if (!move) return null
    const { sources, target } = move
    const [{ node, offset }, ...others] = sources
    if (others.length > 0) return createJoinMap(move)
    // The shift's target counts without the moved node: at offset 0 with size 6 and the body at
    // 10, it is 4. A node after the body takes nothing off.
    const before = offset < target.offset ? node.nodeSize : 0
    return new ShiftPosMap([offset, node.nodeSize, target.offset - before])
  }
}

/** Nothing when they stand there already. */
function findMove(doc: RootNode): InvisibleMove | null {
  const [first, ...others] = doc.queryAllChild('Invisible')
  const target = doc.queryChild('EditArea')
  if (!first || !target) return null
  const isInPlace = others.length === 0 && first.index === target.index - 1
  return isInPlace ? null : { sources: [first, ...others], target }
}

function createJoinMap({ sources, target }: InvisibleMove): StepMap {
  // Each node's content counts, but the wrapper only once: contents of 4 and 6 in wrappers of 2
  // give 12, not 14.
  const joinedSize = sources.reduce(
    (sum, { node }) => sum + node.getContentSize(),
    sources[0].node.selfSize,
  )
  const triples = [
    ...sources.map(({ node, offset }) => [offset, node.nodeSize, 0] as const),
    [target.offset, 0, joinedSize] as const,
  ]
  const ranges: number[] = []
  // Ranges go in by ascending old position, and the body may lie between the sources. With nodes
  // of sizes 6 and 8 at 0 and 20 and the body at 6, the triples are [0, 6, 0], [6, 0, 12] and [20,
  // 8, 0].
  for (const [start, oldSize, newSize] of triples.sort((a, b) => a[0] - b[0])) {
    ReplacePosMap.appendRange(ranges, start, oldSize, newSize)
  }
  return ReplacePosMap.create(ranges)
}

MoveInvisiblePositionMigrationStep.register('moveInvisiblePositionMigration')
