import type { AttrValues } from '../attrs/attr-values.ts'
import type { ContentMatch } from '../content/content-match.ts'
import type { JsonConversionOptions, JsonStreamWriter } from '../marks/json-conversion.ts'
import type { Mark } from '../marks/mark.ts'
import type { MarkJson } from '../marks/mark-json.ts'
import type { MarkSet } from '../marks/mark-set.ts'
import type { MixinBase } from '../mixins/mixin-base.ts'
import type { NodeType } from '../schema/node-type.ts'
import type { RenderOptions } from '../schema/render-options.ts'
import type { Schema } from '../schema/schema.ts'
import { Fragment, type RangeVisitor } from './fragment.ts'
import type {
  MarksAtOptions,
  NodePositionMembers,
  NodeReplaceMembers,
  WalkMembers,
} from './installed-members.ts'
import { NodeBase } from './node-base.ts'
import type { NodeJson } from './node-json.ts'
import { Slice } from './slice.ts'

type NodeMembers = WalkMembers<Node> & NodePositionMembers & NodeReplaceMembers

/** One node of a document tree: a value that is shared between the trees before and after a change. */
export class Node extends (NodeBase as typeof NodeBase & MixinBase<NodeMembers>) {
  /** Builds whatever the JSON says: attributes are made valid, the order of the content isn't checked. */
  static fromJSON(schema: Schema, json: NodeJson): Node {
    const type = schema.nodeType(json.type)
    const content =
      typeof json.text === 'string' ? json.text : Fragment.fromJSON(schema, json.content)
    return type.create(json.attrs, content, schema.marksFromJSON(json.marks))
  }

  get isBlock(): boolean {
    return this.type.isBlock
  }

  get isTextblock(): boolean {
    return this.type.isTextblock
  }

  get isInline(): boolean {
    return this.type.isInline
  }

  get isText(): boolean {
    return this.type.isText
  }

  get isLeaf(): boolean {
    return this.type.isLeaf
  }

  /** The positions that the node takes up without its content. */
  get selfSize(): number {
    return this.type.isLeaf ? 1 : 2
  }

  get nodeSize(): number {
    return this.type.isLeaf ? 1 : 2 + this.content.size
  }

  slice(from: number, to = this.getContentSize()): Slice {
    if (from === to) return Slice.empty
    const $from = this.resolve(from)
    const $to = this.resolve(to)
    const depth = $from.commonDepth($to)
    const start = $from.start(depth)
    const parent = $from.node(depth)
    return new Slice(
      parent.content.cut(from - start, to - start),
      $from.depth - depth,
      $to.depth - depth,
      parent,
    )
  }

  nodesBetween(from: number, to: number, visit: RangeVisitor, start = 0): void {
    this.content.nodesBetween(from, to, visit, start, this)
  }

  marksAt(pos: number, options?: MarksAtOptions): MarkSet {
    return this.resolve(pos).getMarks(options)
  }

  rangeHasMark(from: number, to: number, mark: Mark): boolean {
    let found = false
    this.nodesBetween(from, to, node => {
      found ||= mark.isInSet(node.marks)
      return !found
    })
    return found
  }

  contentMatchAt(index: number): ContentMatch | null {
    return this.type.contentExpr.getMatchAt(this.attrs, this.content, index)
  }

  /**
   * Whether the type allows the content that is left when the replacement, or its children from `start` up to `end`,
   * takes the place of this node's children from `from` up to `to`. All four are indexes of children.
   */
  canReplace(
    from: number,
    to: number,
    replacement?: Fragment,
    start?: number,
    end?: number,
  ): boolean {
    return this.type.contentExpr.checkReplace(
      this.attrs,
      this.content,
      from,
      to,
      replacement,
      start,
      end,
    )
  }

  canReplaceWith(
    from: number,
    to: number,
    type: NodeType,
    attrs?: AttrValues | null,
    marks?: MarkSet,
  ): boolean {
    return this.type.contentExpr.checkReplaceWith(
      this.attrs,
      this.content,
      from,
      to,
      type,
      attrs,
      marks,
    )
  }

  canAppend(other: Node): boolean {
    if (other.isEmpty) return this.type.compatibleContent(other.type)
    return this.canReplace(this.childCount, this.childCount, other.content)
  }

  /** What a new child at the index would be. */
  defaultContentType(index: number): NodeType | null {
    return this.contentMatchAt(index)?.nextElement?.defaultType() ?? null
  }

  render(options: RenderOptions = {}): DocumentFragment {
    return this.schema.getDomRenderer().renderNode(this, options)
  }

  deepCopy(options?: JsonConversionOptions): Node {
    return this.schema.nodeFromJSON(this.toJSON(options))
  }

  toJSON(options: JsonConversionOptions = {}): NodeJson {
    const attrs = this.attrsToJSON(options)
    const content = this.contentToJSON(options)
    const marks = this.marksToJSON(options)
    return {
      type: this.name,
      ...(attrs && { attrs }),
      ...(content && { content }),
      ...(marks && { marks }),
    }
  }

  attrsToJSON(options: JsonConversionOptions): AttrValues | undefined {
    const attrs = this.type.computeJsonConversionAttrs(this, options)
    return Object.keys(attrs).length > 0 ? attrs : undefined
  }

  contentToJSON(options: JsonConversionOptions): NodeJson[] | undefined {
    if (this.content.size === 0) return undefined
    return this.content.toJSON(this.type.overrideJsonConversionContentOptions(this, options))
  }

  /** A filter that drops every mark leaves an empty list. */
  marksToJSON(options: JsonConversionOptions): MarkJson[] | undefined {
    const marks = this.type.computeJsonConversionMarks(this, options)
    if (marks.length === 0) return undefined
    const list = marks.map(mark => mark.toJSON(options))
    return options.markFilter ? list.filter(options.markFilter) : list
  }

  /** The text of `toJSON`, written without building its objects. */
  toJSONString(options: JsonConversionOptions = {}): string {
    return `{"type":${JSON.stringify(this.name)}${this.memberToJSONString(options)}}`
  }

  memberToJSONString(options: JsonConversionOptions): string {
    return (
      this.attrsToJSONString(options) +
      this.contentToJSONString(options) +
      this.marksToJSONString(options)
    )
  }

  attrsToJSONString(options: JsonConversionOptions): string {
    const attrs = this.attrsToJSON(options)
    return attrs ? `,"attrs":${JSON.stringify(attrs)}` : ''
  }

  contentToJSONString(options: JsonConversionOptions): string {
    if (this.content.size === 0) return ''
    const inner = this.type.overrideJsonConversionContentOptions(this, options)
    return `,"content":${this.content.toJSONString(inner)}`
  }

  marksToJSONString(options: JsonConversionOptions): string {
    const marks = this.marksToJSON(options)
    return marks ? `,"marks":${JSON.stringify(marks)}` : ''
  }

  /** Writes the same text in pieces, and notes the ids of all files that the tree refers to. */
  async toJSONStream(writer: JsonStreamWriter, options: JsonConversionOptions = {}): Promise<void> {
    await writer.write(`{"type":${JSON.stringify(this.name)}`)
    await this.memberToJSONStream(writer, options)
    await writer.write('}')
  }

  async memberToJSONStream(
    writer: JsonStreamWriter,
    options: JsonConversionOptions,
  ): Promise<void> {
    await this.attrsToJSONStream(writer, options)
    await this.contentToJSONStream(writer, options)
    await this.marksToJSONStream(writer, options)
  }

  async attrsToJSONStream(writer: JsonStreamWriter, options: JsonConversionOptions): Promise<void> {
    this.type.collectFileIds(writer.file, this)
    const text = this.attrsToJSONString(options)
    if (text) await writer.write(text)
  }

  async contentToJSONStream(
    writer: JsonStreamWriter,
    options: JsonConversionOptions,
  ): Promise<void> {
    if (this.content.size === 0) return
    const inner = this.type.overrideJsonConversionContentOptions(this, options)
    await writer.write(',"content":')
    await this.content.toJSONStream(writer, inner)
  }

  async marksToJSONStream(writer: JsonStreamWriter, options: JsonConversionOptions): Promise<void> {
    const text = this.marksToJSONString(options)
    if (text) await writer.write(text)
  }

  override toString(): string {
    const inner = this.content.size > 0 ? `(${this.content.toStringInner()})` : ''
    return this.wrapInMarks(this.name + inner)
  }

  protected wrapInMarks(text: string): string {
    return this.marks.reduceRight((inner, mark) => `${mark.name}(${inner})`, text)
  }
}
