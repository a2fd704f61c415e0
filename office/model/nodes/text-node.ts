import { sanitizeText } from '#common/text/code-points.ts'
import type { AttrValues } from '../attrs/attr-values.ts'
import type { JsonConversionOptions, JsonStreamWriter } from '../marks/json-conversion.ts'
import type { MarkSet } from '../marks/mark-set.ts'
import type { NodeType } from '../schema/node-type.ts'
import { Node } from './node.ts'
import type { NodeBase, NodeContent, NodeOptions } from './node-base.ts'
import type { NodeJson } from './node-json.ts'

/** A piece of text in one style. It is never empty, and takes up a position for each UTF-16 unit. */
export class TextNode extends Node {
  readonly text: string

  constructor(
    type: NodeType,
    attrs: AttrValues,
    content?: NodeContent | null,
    marks?: MarkSet | null,
    options?: NodeOptions,
  ) {
    super(type, attrs, content, marks, options)
    if (typeof content !== 'string' || content === '') {
      throw new RangeError('Empty text nodes are not allowed')
    }
    this.text = content
  }

  override get selfSize(): number {
    return this.text.length
  }

  override get nodeSize(): number {
    return this.text.length
  }

  /** Whatever the change, a text never turns into a fragment. */
  protected override rebuild(
    content: NodeContent,
    attrs: AttrValues,
    marks: MarkSet,
    options: NodeOptions,
  ): this {
    return super.rebuild(typeof content === 'string' ? content : this.text, attrs, marks, options)
  }

  override eq(other: NodeBase): boolean {
    if (this === other) return true
    return other instanceof TextNode && this.text === other.text && this.sameMarkup(other, true)
  }

  /** A text for another place that looks the same: the marks in effect, inherited ones too, become its own. */
  copyWithText(text: string, marks: MarkSet = this.marks): this {
    return this.rebuild(text, this.attrs, marks, this.defaultOptions())
  }

  /** The node in its old place with another text, see `duplicate`: its own marks stay apart from inherited ones. */
  duplicateWithText(text: string, marks?: MarkSet): this {
    return this.duplicate(text, undefined, marks)
  }

  override cut(from = 0, to = this.text.length): this {
    return this.copyWithText(this.text.slice(from, to))
  }

  override toJSON(options: JsonConversionOptions = {}): NodeJson {
    return { ...super.toJSON(options), text: writableText(this.text) }
  }

  override memberToJSONString(options: JsonConversionOptions): string {
    return super.memberToJSONString(options) + textMember(this.text)
  }

  override async memberToJSONStream(
    writer: JsonStreamWriter,
    options: JsonConversionOptions,
  ): Promise<void> {
    await super.memberToJSONStream(writer, options)
    await writer.write(textMember(this.text))
  }

  override toString(): string {
    return this.wrapInMarks(JSON.stringify(this.text))
  }
}

/** Blanks take the place of what can't be written, one for one: every position stays valid. */
function writableText(text: string): string {
  return sanitizeText(text, ' ')
}

function textMember(text: string): string {
  return `,"text":${JSON.stringify(writableText(text))}`
}
