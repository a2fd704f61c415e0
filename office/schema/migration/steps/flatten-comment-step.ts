import { own } from '#common/own.ts'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import type { TrackingIds } from '#office/model/tracking/tracking-ids.ts'
import { MigrationStep } from './migration-step.ts'

/** The comments on whole blocks that the walk has entered, in one container of text. */
interface CommentContext {
  /** with the end of the block that each came from, the outermost first */
  readonly open: { readonly id: string; readonly end: number }[]
  /**
   * The comments on the last text block, and where it ends. A text block that begins right there has them at its start, so
   * that they cover the break between the two.
   */
  carried: { readonly ids: TrackingIds; readonly pos: number } | null
}

/**
 * Comments on text and on blocks had marks and attributes of several kinds. Now the mark `tracking` has the ids of those on
 * text, and the attributes `trackingStart`, `trackingEnd`, `trackingSelf` and `trackingLeaf` of those on blocks.
 */
export class FlattenCommentStep extends MigrationStep {
  /** Comments look so in some documents of other versions as well. */
  override isVersionMatched(): boolean {
    return true
  }

  override applyMigration(doc: RootNode): RootNode {
    const contexts: CommentContext[] = []
    const mapped = doc.mapDescendants(
      (node, pos, _index, _parent, leaving) => {
        if (node.is('EditableType'))
          return leaving ? node : trackContent(node, pos, contexts.at(-1))
        if (leaving) {
          if (node.is('ContentEditable')) contexts.pop()
          return node
        }
        if (node.is('ContentEditable')) contexts.push({ open: [], carried: null })
        if (!node.is('OrliCommentable')) return node
        return withTrackings(node, { trackingSelf: [commentsOf(node)] })
      },
      { enableLeaving: true },
    )
    return (mapped as RootNode).updateStateAndTrim()
  }
}

function trackContent(node: Node, pos: number, context: CommentContext | undefined): Node {
  if (node.isInline) return trackInline(node, context?.open.map(({ id }) => id) ?? [])
  return node.is('OrliCommentable') ? trackBlock(node, pos, context) : node
}

function trackInline(node: Node, ids: TrackingIds): Node {
  const trackings = node.marksRaw.filter(({ type }) => type.is('Tracking'))
  const all = unite(ids, ...trackings.map(mark => mark.getValue<TrackingIds>()))
  if (trackings.length === 0 && all.length === 0) return node
  const others = node.marksRaw.filter(mark => !trackings.includes(mark))
  if (all.length === 0) return node.mark(others)
  return node.mark(node.schema.mark('tracking', { id: all }).addToSet(others))
}

function trackBlock(node: Node, pos: number, context: CommentContext | undefined): Node {
  const end = pos + node.nodeSize
  const open = context?.open ?? []
  while (open.length > 0 && end >= open.at(-1)!.end) open.pop()

  const ids = commentsOf(node)
  const inherited = open.map(({ id }) => id)
  const last = context?.carried
  const carried = last && node.isTextblock && last.pos === pos ? last.ids : []
  if (context) context.carried = null
  if (inherited.length + carried.length + ids.length === 0) return node

  if (node.isLeaf) return withTrackings(node, { trackingLeaf: [inherited, ids] })
  if (node.isTextblock) {
    if (context && ids.length > 0) context.carried = { ids, pos: end }
    return withTrackings(node, {
      trackingStart: [inherited, carried],
      trackingEnd: [inherited, ids],
    })
  }
  for (const id of ids) if (!inherited.includes(id)) open.push({ id, end })
  return withTrackings(node, { trackingStart: [inherited, ids], trackingEnd: [inherited, ids] })
}

function commentsOf(node: Node): TrackingIds {
  return (own(node.attrs, 'orlicomment') as TrackingIds | undefined) ?? []
}

/** Adds the ids to those that the node has under each name. */
function withTrackings(node: Node, added: Readonly<Record<string, readonly TrackingIds[]>>): Node {
  const trackings = Object.entries(added).map(([name, ids]) => [
    name,
    unite((own(node.attrs, name) as TrackingIds | undefined) ?? [], ...ids),
  ])
  const attrs: AttrValues = { ...Object.fromEntries(trackings), orlicomment: null }
  return node.copy(node.content, attrs)
}

function unite(...lists: readonly TrackingIds[]): TrackingIds {
  return [...new Set(lists.flat())]
}

FlattenCommentStep.register('flattenComment')
