/*
 * Makes and draws text nodes, whose content is a string and not a list of nodes. The creating
 * methods differ in how they treat content that is empty or no string: it becomes an empty text,
 * gives undefined, throws or is filled with a blank. Those that accept it go through
 * `createComputed`, so attributes are computed in one place. Display renders the node's attributes
 * and marks its script's needs, while copying writes a plain `span`.
 */
import { fitStyles, hasSeparateLetters } from '#common/text/measuring/letter-fit.ts'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { TextNode } from '#office/model/nodes/text-node.ts'
import type { RenderSpec } from '#office/model/rendering/render-spec.ts'
import { InlineType } from '#office/model/schema/inline-types.ts'
import type { CreatedContent, CreatedMarks, NodeClass } from '#office/model/schema/node-type.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'

/** For scripts whose letters are always joined: wins over marks that ask for separate ones. */
const joinedLetters = { inline_style: fitStyles.joined }

export class TextType extends InlineType {
  static override getSelfPropertyName(): string {
    return 'Text'
  }

  override get isText(): boolean {
    return true
  }

  override get Node(): NodeClass {
    return TextNode
  }

  override getAltText(node: Node): string {
    return (node as TextNode).text
  }

  override createComputed(
    attrs?: AttrValues | null,
    content?: CreatedContent,
    marks?: CreatedMarks,
  ): Node {
    // Content that isn't a string, such as null or a list of nodes, counts as an empty text here.
    // Callers that must not get one use `maybeCreateChecked`.
    return this._create(this.computeAttrs(attrs), typeof content === 'string' ? content : '', marks)
  }

  override maybeCreateChecked(
    attrs?: AttrValues | null,
    content?: CreatedContent,
    marks?: CreatedMarks,
  ): Node | undefined {
    // Both an empty string and content of another kind give undefined, so the caller has to be
    // ready for no node.
    return typeof content === 'string' && content !== ''
      ? this.createComputed(attrs, content, marks)
      : undefined
  }

  override createChecked(
    attrs?: AttrValues | null,
    content?: CreatedContent,
    marks?: CreatedMarks,
  ): Node {
    if (typeof content === 'string') return this.createComputed(attrs, content, marks)
    throw new RangeError('Invalid fragment content for a text node.')
  }

  /** No document holds an empty text node, so a place that has to have a text gets a blank. */
  override maybeCreateFilled(
    attrs?: AttrValues | null,
    content?: CreatedContent,
    marks?: CreatedMarks,
  ): Node | undefined {
    // An empty string becomes one blank and `a` stays `a`. Content that isn't a string still gives
    // undefined.
    return typeof content === 'string'
      ? this.createComputed(attrs, content || ' ', marks)
      : undefined
  }

  override toRenderDOM(node: Node, options: RenderOptions): RenderSpec {
    const { text } = node as TextNode
    // The joined style is passed only for text without separate letters. Other text passes null,
    // so its marks decide on the spacing.
    const isJoined = !hasSeparateLetters(text)
    return ['span', this.renderAttrs(isJoined ? joinedLetters : null, node, options), text]
  }

  override toCopyDOM(node: Node): RenderSpec {
    // `pre-wrap` keeps runs of spaces that would otherwise collapse and still lets long lines
    // wrap.
    return ['span', { inline_style: { 'white-space': 'pre-wrap' } }, (node as TextNode).text]
  }
}
