/*
 * Walks a DOM element, puts what the schema's rules recognize into nested builders, and finishes
 * them into a node or a slice. The base class drives the walk and finds places, and calls back
 * here: `addDOM` sorts the nodes, `#addMarkedElement` limits marks to their element, and
 * `parseNodeType` either inserts a node whole or enters it. `top`, `openLeft` and both mark sets
 * change during the walk, so a context serves a single call of `parse` or `parseContext`.
 */
import { lineBreaks, sanitizeText } from '#common/text/code-points.ts'
import { isElementNode, isTextNode } from '#office/model/dom/node-kinds.ts'
import type { Mark } from '#office/model/marks/mark.ts'
import { addToSet, type MarkSet, noMarks } from '#office/model/marks/mark-set.ts'
import type { Node as ModelNode } from '#office/model/nodes/node.ts'
import type { Slice } from '#office/model/nodes/slice.ts'
import { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import { CustomParserManager } from './custom-parser-manager.ts'
import type { DomParser } from './dom-parser.ts'
import { DomParserBase } from './dom-parser-base.ts'
import type { NodeBuilder } from './node-builder.ts'
import { openNodes, type ParsePlace } from './open-nodes.ts'
import type { CustomParser, ParseOptions } from './parse-options.ts'
import { separateBlocks } from './separate-blocks.ts'

/** One parse: what is open, and the marks at the current element. */
export class DomParseContext extends DomParserBase {
  readonly controller: DomParser
  readonly options: ParseOptions
  readonly schema: Schema
  readonly customParser: CustomParserManager
  readonly breakTextblockWithBr: boolean
  /** the node that is built in the end */
  readonly root: NodeBuilder
  top: NodeBuilder
  /** where in the built node the parsed content starts */
  readonly sliceFrom: number
  openLeft: number | undefined
  marks: MarkSet
  blockMarks: MarkSet

  constructor(controller: DomParser, place: ParsePlace | null | undefined, given: ParseOptions) {
    super()
    const target = given.target ?? 'clipboard'
    const options: ParseOptions = { ...given, target, parser: this, state: this }
    const { schema } = controller
    this.controller = controller
    this.options = options
    this.schema = schema
    this.customParser = new CustomParserManager({
      ...(schema.createCustomParsers() as Record<string, CustomParser>),
      ...options.parsers,
    })
    this.breakTextblockWithBr = options.breakTextblockWithBr ?? false
    this.marks = options.marks ?? noMarks
    this.blockMarks = options.blockMarks ?? noMarks

    const $pos = place instanceof ResolvedPos ? place : null
    const { root, top } = openNodes(place ?? schema.getRootType(), options)
    this.root = root
    this.top = top
    // Each open level takes one position for its start, so a `top` two levels below `root` gives
    // 2.
    this.sliceFrom = top.depth - root.depth
    // With 0 the first parsed block is entered as a node of its own. Undefined leaves it to `open`
    // to decide when the first node comes.
    this.openLeft = root.type.is('RootType') ? 0 : options.openLeft

    // Comes last, because `init` gets this context and may use the builders and marks set above.
    this.customParser.init(this, $pos, options.parserOptions)
  }

  // `DomParser` says what these two give.

  parse(element: Element) {
    this.#walk(element)
    return { node: this.finish(), custom: this.finishCustom() }
  }

  parseContext(element: Element) {
    this.#walk(element)
    // Must be read before `finish`, which closes the builders: `openDepth` would be 0 afterwards.
    const openRight = Math.min(this.root.openDepth, this.top.depth)
    const node = this.finish(openRight)
    return { slice: this.#cutParsed(node, openRight), custom: this.finishCustom() }
  }

  #cutParsed(node: ModelNode, openRight: number): Slice {
    const end = node.getContentSize() - openRight
    const $start = node.resolve(this.sliceFrom)
    let start = this.sliceFrom
    // Nodes around the position that nothing was added to don't belong to the parsed content.
    for (
      let depth = $start.depth;
      depth > 0 && start < end && start === $start.end(depth);
      depth--
    ) {
      // Steps over the end of the node. If an empty paragraph is open at depth 1, start and end
      // are both 1, and the slice begins at 2, behind it.
      start++
    }
    return node.slice(start, end)
  }

  finish(openRight = 0): ModelNode {
    return this.customParser.finish(this.root.finish(openRight), this.sliceFrom, this)
  }

  finishCustom(): Record<string, unknown> {
    return this.customParser.finishCustom(this)
  }

  #walk(element: Element): void {
    const selector = this.controller.getBlockSelector()
    // This changes the given DOM, and `start` and `end` then count the children as it leaves them.
    if (selector) separateBlocks(element, selector)
    this.addAll(element, null, this.options.start, this.options.end)
  }

  getCustomParserManager(): CustomParserManager {
    return this.customParser
  }

  getCustomParser(name: string): CustomParser | null {
    return this.customParser.getParser(name)
  }

  /** `getCustomParser` by another name that apps know. */
  getParser(name: string): CustomParser | null {
    return this.getCustomParser(name)
  }

  addMarks(marks: MarkSet): void {
    this.marks = addAll(marks, this.marks)
  }

  getMarks(): MarkSet {
    return this.marks
  }

  /** The current mark of the type, also one that formats blocks. With `remove`, what is parsed next doesn't get it. */
  getMark(name: string, remove = false): Mark | null {
    const type = this.schema.maybeMarkType(name)
    if (type) {
      const mark = type.findFromSet(this.marks)
      // Holds until the element being parsed ends: `#addMarkedElement` then puts back the set from
      // before it.
      if (remove) this.marks = type.removeFromSet(this.marks)
      return mark
    }
    const attrType = this.schema.maybeAttrMarkType(name)
    const mark = attrType?.findFromSet(this.blockMarks) ?? null
    if (attrType && remove) this.blockMarks = attrType.removeFromSet(this.blockMarks)
    return mark
  }

  getMarkValue(name: string, remove?: boolean): unknown {
    return this.getMark(name, remove)?.getValue()
  }

  parseMarks(element: Element): void {
    this.addMarks(this.controller.matchMarks(element, this.options))
  }

  parseBlockMarks(element: Element): void {
    const marks = this.controller.matchBlockMarks(element, this.options)
    this.blockMarks = addAll(marks, this.blockMarks)
  }

  override addDOM(node: Node): void {
    if (isTextNode(node)) this.addText(node)
    else if (isElementNode(node)) this.#addMarkedElement(node)
  }

  #addMarkedElement(element: Element): void {
    const ignored = element.getAttribute('pm-ignore')
    // An attribute without a value is an empty string and doesn't count. With a value other than
    // "self" the element is skipped with its content, and custom parsers don't hear of it.
    if (ignored) {
      // "self" is about the element alone, not about what is in it.
      if (ignored === 'self') this.addElementContent(element)
      return
    }
    const { marks, blockMarks } = this
    this.parseMarks(element)
    this.parseBlockMarks(element)
    this.addElement(element)
    // The siblings must not get these marks. Keeping the old references is enough only while sets
    // are replaced, not changed in place.
    this.marks = marks
    this.blockMarks = blockMarks
  }

  addText({ data }: Text): void {
    const text = sanitizeText(data.replaceAll('\t', '    ').replace(lineBreaks, ' '))
    // Blanks between blocks stop here. `openInsert` would first open a textblock for them, and
    // after collapsing nothing would be left to put into it.
    if (!text || (!this.top.type.isTextblock && /^ *$/.test(text))) return
    this.openInsert(this.schema.nodeType('text'), null, text)
  }

  protected override beforeElement(element: Element): void {
    this.customParser.add(element, this)
  }

  protected override afterElement(element: Element): void {
    this.customParser.remove(element, this)
  }

  override parseNodeType(element: Element): boolean {
    if (this.breakTextblockWithBr && element.localName === 'br') {
      this.#breakTextblock()
      return true
    }
    const matched = this.controller.matchNode(element, this.options)
    if (!matched) return false
    const { type, attrs, content } = matched
    if (content || type.isLeaf) {
      this.openInsert(type, attrs, content)
      return true
    }
    const entered = this.openEnter(type, attrs)
    // `entered` is null when the node merged into the current one or found no place. The children
    // then go into `top`, and what they open stays open.
    this.addAll(element, entered)
    if (entered) this.sync(entered.prev)
    return true
  }

  #breakTextblock(): void {
    const { type, attrs, prev } = this.top
    if (!type.isTextblock) {
      this.enter(this.schema.getDefaultTextblockType())
      return
    }
    // Leaves the textblock first: one from `enter` is solid, and `findPlace` wouldn't look beyond
    // it.
    this.sync(prev)
    this.enter(type, type.computeCopyableAttrValues(attrs))
  }
}

function addAll(marks: MarkSet, set: MarkSet): MarkSet {
  // The new marks are added last, so that an element's own mark counts over an inherited one of
  // its type.
  return marks.reduce((all, mark) => addToSet(mark, all), set)
}
