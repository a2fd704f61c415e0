import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { ContentMatch } from '#office/model/content/content-match.ts'
import { filterSet, type MarkSet } from '#office/model/marks/mark-set.ts'
import { Fragment, type NodesLike } from '#office/model/nodes/fragment.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { TextNode } from '#office/model/nodes/text-node.ts'
import type { NodeType } from '#office/model/schema/node-type.ts'
import type { ParseOptions } from './parse-options.ts'

export interface NodeBuilderInit {
  readonly type: NodeType
  /** what may come first in the node; by default all that its type may begin with */
  readonly match?: ContentMatch | null
  readonly attrs?: AttrValues | null
  /** Content that doesn't fit into this node isn't put into those around it either. */
  readonly solid?: boolean
  readonly preserveWhitespace?: boolean
}

/** A node that is being put together from parsed content. Only its last child can still be open. */
export class NodeBuilder {
  readonly type: NodeType
  readonly solid: boolean
  readonly preserveWhitespace: boolean
  readonly prev: NodeBuilder | null
  readonly options: ParseOptions
  /** finished nodes and closed builders */
  readonly content: (Node | NodeBuilder)[] = []
  /** what may follow the content so far */
  match: ContentMatch
  openChild: NodeBuilder | null = null
  closed = false

  constructor(init: NodeBuilderInit, options: ParseOptions, prev: NodeBuilder | null = null) {
    const { type, attrs, solid = false, preserveWhitespace = false } = init
    this.type = type
    this.match = init.match ?? type.contentExpr.start(type.computeAttrs(attrs))
    this.solid = solid
    this.preserveWhitespace = preserveWhitespace
    this.options = options
    this.prev = prev
  }

  get attrs(): AttrValues {
    return this.match.attrs
  }

  get depth(): number {
    return this.prev ? this.prev.depth + 1 : 0
  }

  /** How many nodes are open inside this one, each in the one before. */
  get openDepth(): number {
    return this.openChild ? this.openChild.openDepth + 1 : 0
  }

  isClosed(): boolean {
    return this.closed
  }

  assertOpened(): void {
    if (this.closed) throw new Error('Current NodeBuilder is already closed.')
  }

  /** Whether something was added. */
  add(
    type: NodeType,
    attrs?: AttrValues | null,
    content?: NodesLike | string,
    marks?: MarkSet,
  ): boolean {
    if (!type.isText) return this.addNode(type.create(attrs, content, marks))
    return typeof content === 'string' && this.addText(type, content, marks)
  }

  addText(type: NodeType, text: string, marks?: MarkSet): boolean {
    const shown = this.preserveWhitespace ? text : this.#collapse(text)
    return shown !== '' && this.addNode(type.create(null, shown, marks))
  }

  #collapse(text: string): string {
    const last = this.content.at(-1)
    // Unlike in a browser, spaces that don't break are no exception.
    const collapsed = text.replace(/\s+/g, ' ')
    return !last || endsInSpace(last) ? collapsed.trimStart() : collapsed
  }

  addNode(node: Node): boolean {
    this.assertOpened()
    const allowed = this.#withAllowedMarks(node)
    const match = this.match.matchNode(allowed)
    if (!match) return false
    this.closeChild()
    this.content.push(allowed)
    this.match = match
    return true
  }

  #withAllowedMarks(node: Node): Node {
    if (this.match.matchNode(node)) return node
    return node.mark(filterSet(node.marks, ({ type }) => this.match.allowsMark(type)))
  }

  /** Opens a child; null when nodes of its type can't stand here. */
  start(init: NodeBuilderInit): NodeBuilder | null {
    this.assertOpened()
    const child = new NodeBuilder(init, this.options, this)
    const match = this.match.matchType(init.type, child.attrs)
    if (!match) return null
    this.closeChild()
    this.match = match
    this.openChild = child
    return child
  }

  closeChild(): void {
    if (!this.openChild) return
    this.openChild.close()
    this.content.push(this.openChild)
    this.openChild = null
  }

  close(): void {
    this.closeChild()
    this.closed = true
  }

  /**
   * The node. As many levels as given stay open at its end: nothing is added there to complete
   * them.
   */
  finish(openRight = 0): Node {
    this.close()
    const last = this.content.length - 1
    const nodes = this.content.map((child, i) =>
      child instanceof NodeBuilder
        ? child.finish(i === last ? Math.max(openRight - 1, 0) : 0)
        : child,
    )
    if (!this.preserveWhitespace) trimEnd(nodes)
    const given = Fragment.from(nodes)
    const missing = openRight > 0 ? undefined : this.match.fillBefore(Fragment.empty, true)
    const content = missing ? given.append(missing) : given
    return this.type.createFromDOM(this.attrs, content, null, this.options)
  }
}

function isText(child: Node | NodeBuilder): child is TextNode {
  return !(child instanceof NodeBuilder) && child.isText
}

function endsInSpace(child: Node | NodeBuilder): boolean {
  return isText(child) && /\s$/.test(child.text)
}

function trimEnd(nodes: Node[]): void {
  const last = nodes.at(-1)
  if (!last || !isText(last) || !endsInSpace(last)) return
  const text = last.text.trimEnd()
  if (text) nodes[nodes.length - 1] = last.copyWithText(text)
  else nodes.pop()
}
