/*
 * Replaces the one node type that old documents used for drawings by pictures, connectors and
 * shapes. Applying the step and mapping positions both start from the same list of ranges and
 * convert the same nodes, so a change to either function below reaches both.
 */
import { ReplacePosMap } from '#office/model/maps/replace-pos-map.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import { MigrationStep } from './migration-step.ts'

const typesByGraph: ReadonlyMap<unknown, string> = new Map([
  ['image', 'picture'],
  ['line', 'connector'],
  ['connect_line', 'connector'],
])

/** px, of drawings that store none */
const padding = { paddingLeft: 2, paddingTop: 4, paddingRight: 2, paddingBottom: 2 }

interface GraphAction {
  readonly from: number
  readonly to: number
  readonly nodes: readonly Node[]
}

/** Each kind of drawing gets a type of its own. */
export class ConvertGraphMigrationStep extends MigrationStep {
  override applyMigration(doc: RootNode): RootNode {
    return this.performReplacement(doc, collectActions(doc), (_doc, { from, to, nodes }) => ({
      from,
      to,
      slice: Slice.from(nodes.map(convert)),
    }))
  }

  /**
   * Takes the document as it was before the step. If a range of 7 positions at 5 becomes 9 long,
   * what follows it moves by 2.
   */
  override getMigrationPosMap(doc: RootNode): ReplacePosMap {
    const ranges: number[] = []
    for (const { from, to, nodes } of collectActions(doc)) {
      const size = nodes.reduce((sum, node) => sum + convert(node).nodeSize, 0)
      ReplacePosMap.appendRange(ranges, from, to - from, size)
    }
    return ReplacePosMap.create(ranges)
  }
}

function collectActions(doc: RootNode): readonly GraphAction[] {
  const actions: GraphAction[] = []
  doc.forEach((child, offset) => {
    // Skips the opening of the child, since the offsets inside count from its content.
    const start = offset + 1
    if (!child.is('Invisible')) {
      for (const { node, offset: inside } of findGraphs(child)) {
        actions.push({ from: start + inside, to: start + inside + node.nodeSize, nodes: [node] })
      }
    } else if (!child.isEmpty) {
      // All of it is replaced: images, which could stand there, too, have no place among the drawings any more.
      const nodes = child.getContent().filter(node => node.is('Drawing') || node.is('LegacyGraph'))
      actions.push({ from: start, to: start + child.getContentSize(), nodes })
    }
  })
  return actions
}

function findGraphs(node: Node) {
  return node.queryAll('LegacyGraph')
}

function convert(node: Node): Node {
  if (node.is('LegacyGraph')) return convertGraph(node)
  // Works from the last graph to the first, so that a replacement of another size doesn't shift
  // the offsets still to come.
  return findGraphs(node).reduceRight(
    (drawing, { node: graph, offset }) =>
      drawing.replaceSimple(offset, offset + graph.nodeSize, Slice.from(convertGraph(graph))),
    node,
  )
}

function convertGraph({ schema, attrs, marksRaw }: Node): Node {
  const given = attrs.config as Readonly<Record<string, unknown>>
  const name = typesByGraph.get(given.type) ?? 'shape'
  const type = name === 'picture' ? 'rect' : given.type
  // The order matters: stored paddings win over the defaults, and the new type wins over the
  // stored one.
  const config = { ...padding, ...given, type }
  return schema.nodeType(name).createFilled({ id: attrs.orligraph, config }, null, marksRaw)
}

ConvertGraphMigrationStep.register('convertGraphMigration')
