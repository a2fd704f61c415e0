import type { Node } from '#office/model/nodes/node.ts'
import type { DrawPlugin } from '#office/view/core/draw/draw-plugin.ts'
import { findChildContainer } from '#office/view/core/pm-element/children.ts'
import { readOffset } from '#office/view/core/pm-element/element-kinds.ts'
import { peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import { firstSegment, isWhole, previousSegment } from '#office/view/core/pm-element/segments.ts'
import { posBeforeFromDOM } from '#office/view/plugins/dompos/pos-from-dom.ts'
import { keepFirstMeasures } from './blocks-ahead.ts'
import { moveNodes } from './filling/split-element.ts'

/**
 * Paragraphs and table rows that nobody sees may do without the elements in them, which take most of a long
 * document's memory. Their own elements stay, with all that layout knows of their places and heights; the
 * rest is drawn again when they are needed.
 */
export class RestingBlocks {
  readonly #draw: DrawPlugin
  readonly #resting = new WeakSet<Element>()

  constructor(draw: DrawPlugin) {
    this.#draw = draw
  }

  rest(block: Element): void {
    for (const part of partsOf(block)) {
      if (this.#resting.has(part) || !canRest(part)) continue
      if (peekRecord(part)!.node!.attrs.pageStarts) keepFirstMeasures(part)
      forgetElements(peekRecord(part)!.node!)
      findChildContainer(part)!.replaceChildren()
      this.#resting.add(part)
    }
  }

  wake(block: Element): void {
    for (const part of partsOf(block)) this.wakePart(part)
  }

  /** For a paragraph or a row; others are never at rest. */
  readonly wakePart = (part: Element): void => {
    if (this.#resting.delete(part)) this.#drawContent(part, posBeforeFromDOM(part))
  }

  /**
   * Draws the lines of a block anew, or of the rest that the pages before had no room for. Those pages keep as many lines
   * as they had, in new elements.
   */
  drawAgain(block: Element, pos: number): void {
    this.#resting.delete(block)
    const before: { readonly part: Element; readonly count: number }[] = []
    for (let part = previousSegment(block); part; part = previousSegment(part)) {
      before.unshift({ part, count: findChildContainer(part)!.childElementCount })
    }
    const container = findChildContainer(block)!
    container.replaceChildren()
    this.#drawContent(block, pos)
    for (const { part, count } of before) {
      const own = findChildContainer(part)!
      own.replaceChildren()
      moveNodes(container.firstChild, container.children[count] ?? null, own)
    }
    const element = new PmElement(block)
    if (before.length === 0) element.bumpVersion()
    element.updateContentSize()
  }

  #drawContent(part: Element, pos: number): void {
    const node = peekRecord(part)!.node!
    const options = { ...this.#draw.createDrawOptions(), pos, offset: readOffset(part) ?? 0 }
    const [drawn] = node.schema.getDomRenderer().renderNode(node, options).children
    moveNodes(findChildContainer(drawn!)!.firstChild, null, findChildContainer(part)!)
    this.#draw.linkDOM(node, firstSegment(part))
  }
}

function partsOf(block: Element): Iterable<Element> {
  const isTable = peekRecord(block)?.node?.is('Table')
  return (isTable && findChildContainer(block)?.children) || [block]
}

function canRest(part: Element): boolean {
  const record = peekRecord(part)
  const { node } = record ?? {}
  // The lines of a paragraph that goes on on another page stand where it was cut.
  if (!node || node.isLeaf || !isWhole(part)) return false
  // Cells over several rows stand where they were cut, too, which may also be further down.
  const hasSpans = record?.data?.table_row_spans !== undefined
  if (hasSpans || (node.is('TableRow') && ![...part.children].every(isWhole))) return false
  return !hasObject(node)
}

/** Pictures and drawings would have to be loaded again. */
function hasObject(node: Node): boolean {
  return node.is('InlineObject') || node.getContent().some(hasObject)
}

function forgetElements(node: Node): void {
  for (const child of node.getContent()) {
    child.setDOM(null)
    forgetElements(child)
  }
}
