import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { TypeWithAttrs } from '#office/model/content/content-match.ts'
import { isElementCategory } from '#office/model/dom/element-categories.ts'
import { isElementNode } from '#office/model/dom/node-kinds.ts'
import type { MarkSet } from '#office/model/marks/mark-set.ts'
import type { NodesLike } from '#office/model/nodes/fragment.ts'
import type { NodeType } from '#office/model/schema/node-type.ts'
import type { NodeBuilder } from './node-builder.ts'
import type { ParseOptions } from './parse-options.ts'

/** Walks through DOM and finds each node a place among those that are open. */
export abstract class DomParserBase {
  /** the innermost open node, which content goes into */
  abstract top: NodeBuilder
  /** how many of the next nodes merge into `top`; unset until the first one comes */
  abstract openLeft: number | undefined
  /** the marks that inline content gets */
  abstract marks: MarkSet
  abstract readonly options: ParseOptions

  abstract addDOM(node: Node): void
  /** Adds the node that the element stands for, with its content. False if it stands for none. */
  abstract parseNodeType(element: Element): boolean
  protected abstract beforeElement(element: Element): void
  protected abstract afterElement(element: Element): void

  addElement(element: Element): void {
    if (this.options.editableContent && isEditingAid(element)) return
    this.beforeElement(element)
    if (!this.parseNodeType(element)) {
      if (this.top.type.isTextblock && isElementCategory(element, 'block')) this.sync(this.top.prev)
      this.addElementContent(element)
    }
    this.afterElement(element)
  }

  addElementContent(element: Element): void {
    if (isElementCategory(element, 'ignored')) return
    this.addAll(element, isElementCategory(element, 'block') ? this.top : null)
  }

  /**
   * Adds the children. After each block, and in the end, `syncTo` is the current node again, whatever they opened. With null,
   * that stays open.
   */
  addAll(
    parent: Element,
    syncTo: NodeBuilder | null = null,
    start = 0,
    end = parent.childNodes.length,
  ): void {
    for (const child of [...parent.childNodes].slice(start, end)) {
      this.addDOM(child)
      if (isElementNode(child) && isElementCategory(child, 'block')) this.sync(syncTo)
    }
    this.sync(syncTo)
  }

  /** Goes to the nearest open node that takes the type, if need be with nodes around it. */
  findPlace(type: NodeType, attrs?: AttrValues | null): boolean {
    let wrapping: readonly TypeWithAttrs[] | undefined
    let place: NodeBuilder | null = null
    for (let builder: NodeBuilder | null = this.top; builder; builder = builder.prev) {
      const found = builder.match.findWrapping(type, attrs)
      if (found && (!wrapping || found.length < wrapping.length)) {
        wrapping = found
        place = builder
      }
      if (found?.length === 0 || builder.solid) break
    }
    if (!wrapping) return false
    this.sync(place)
    return wrapping.every(wrapper => this.#enterWrapper(wrapper))
  }

  #enterWrapper({ type, attrs }: TypeWithAttrs): boolean {
    const { parser } = this.options
    const parsed = parser ? type.parseAttrsFromParser({ ...attrs }, parser, this.options) : attrs
    return this.#start(type, parsed, false) !== null
  }

  #start(type: NodeType, attrs: AttrValues | null | undefined, solid: boolean): NodeBuilder | null {
    const { preserveWhitespace } = this.top
    const started = this.top.start({ type, attrs, solid, preserveWhitespace })
    if (started) this.top = started
    return started
  }

  /** Whether a node is entered. Else its content merges into the current one, and `openLeft` counts one less. */
  open(type: NodeType, attrs?: AttrValues | null): boolean {
    this.openLeft ??= this.top.type.isTextblock && type.isTextblock ? 1 : 0
    if (this.openLeft > 0 && this.top.match.matchType(type, attrs)) this.openLeft = 0
    if (this.openLeft === 0) return true
    this.openLeft--
    return false
  }

  /** Like `enter`, but the node may merge into the current one. Null then, and where it finds no place. */
  openEnter(type: NodeType, attrs?: AttrValues | null): NodeBuilder | null {
    const isEntered = this.open(type, attrs)
    const builder = isEntered ? this.enter(type, attrs) : null
    if (builder || !isEntered) this.addSucc(type, attrs)
    return builder
  }

  enter(type: NodeType, attrs?: AttrValues | null): NodeBuilder | null {
    return this.findPlace(type, attrs) ? this.#start(type, attrs, true) : null
  }

  /** Like `insert`. No node that comes later merges into the current one then. */
  openInsert(
    type: NodeType,
    attrs?: AttrValues | null,
    content?: NodesLike | string,
    marks?: MarkSet,
  ): boolean {
    if (!this.insert(type, attrs, content, marks)) return false
    this.openLeft = 0
    this.addSucc(type, attrs)
    return true
  }

  /** What is invalid or finds no place is left out. */
  insert(
    type: NodeType,
    attrs?: AttrValues | null,
    content?: NodesLike | string,
    marks: MarkSet = this.marks,
  ): boolean {
    if (!this.findPlace(type, attrs)) return false
    if (type.isText) return this.top.add(type, attrs, content, marks)
    const node = type.maybeCreateChecked(attrs, content, marks)
    return node !== undefined && this.top.addNode(node)
  }

  /** Makes the builder, or the nearest open one around it, the current one again. */
  sync(builder: NodeBuilder | null): void {
    let target = builder
    while (target?.closed) target = target.prev
    if (!target) return
    while (!isWithin(target, this.top)) this.leave()
    this.top = target
  }

  /** The node stays open until something follows it, so that the end of a slice can be joined. */
  leave(): void {
    if (this.top.prev) this.top = this.top.prev
  }

  /** Called for each node that was added, entered or merged into another. */
  addSucc(_type: NodeType, _attrs?: AttrValues | null): void {}
}

function isWithin(builder: NodeBuilder, ancestor: NodeBuilder): boolean {
  for (let at: NodeBuilder | null = builder; at; at = at.prev) if (at === ancestor) return true
  return false
}

/** Line breaks that only give the caret a line to stand in. */
function isEditingAid(element: Element): boolean {
  if (element.getAttribute('pm-ignore') === 'trailing-break') return true
  const isLastBreak = element.localName === 'br' && !element.nextSibling
  return isLastBreak && element.parentElement?.getAttribute('orlibr') !== 'true'
}
