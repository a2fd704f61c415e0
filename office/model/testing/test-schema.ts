/*
 * Builds the base test schema and makes documents from it. The type classes override attributes,
 * rendering or names; `testSpec` ties them to node and mark names and to content rules, and
 * `testSchema` is made from it once, when the module loads. Other test vocabularies copy that
 * schema and change parts of it. Tests describe blocks as JSON, for instance with `paragraph`, and
 * `testDocument` turns them into nodes and updates their state.
 */
import { own } from '#common/own.ts'
import { AttrSpec } from '../attrs/attr-spec.ts'
import type { AttrMap, AttrValues } from '../attrs/attr-values.ts'
import { CssMarkType, ToggleableCssMarkType } from '../marks/css-mark-type.ts'
import type { Mark } from '../marks/mark.ts'
import { MarkType } from '../marks/mark-type.ts'
import type { Node } from '../nodes/node.ts'
import type { NodeJson } from '../nodes/node-json.ts'
import { RootNode } from '../nodes/root-node.ts'
import { TextNode } from '../nodes/text-node.ts'
import { contentHole, type RenderSpec } from '../rendering/render-spec.ts'
import { ContainerBlockType, ParagraphType } from '../schema/block-types.ts'
import { InlineObjectType, InlineType, NonTextInlineType } from '../schema/inline-types.ts'
import type { CreatedContent, CreatedMarks, NodeClass } from '../schema/node-type.ts'
import type { RenderOptions } from '../schema/render-options.ts'
import { RootType } from '../schema/root-type.ts'
import type { SchemaSpec } from '../schema/schema-spec.ts'
import { STATE_UPDATE } from '../state/ranks.ts'
import type { StateMap } from '../state/state-map.ts'
import { TrackingSchema } from '../tracking/tracking-schema.ts'

/** A small vocabulary for tests of the model: paragraphs, quotes, tables, text and images. */

class TextType extends InlineType {
  static override getSelfPropertyName(): string {
    return 'Text'
  }

  override get isText(): boolean {
    return true
  }

  override get Node(): NodeClass {
    return TextNode
  }

  /**
   * Content that isn't a string, such as null or a list of nodes, is replaced by empty text before
   * the node is made.
   */
  override create(attrs?: AttrValues | null, content?: CreatedContent, marks?: CreatedMarks): Node {
    return this._create(this.computeAttrs(attrs), typeof content === 'string' ? content : '', marks)
  }

  override toRenderDOM(node: Node): RenderSpec {
    return (node as TextNode).text
  }
}

class ImageType extends InlineObjectType {
  override get attrs(): AttrMap {
    return { src: new AttrSpec({ default: '' }) }
  }

  override getFileId(node: Node): string | null {
    return node.getAttrValue('src')
  }

  override toRenderDOM(node: Node, options: RenderOptions): RenderSpec {
    return ['img', this.renderAttrs(null, node, options)]
  }
}

/** The text takes on the paragraph's own style. */
class StyledParagraphType extends ParagraphType {
  get isMarksBlock(): boolean {
    return true
  }

  override get attrs(): AttrMap {
    return {
      align: AttrSpec.createOptional({ empty_value: 'left', clearable: true }),
      textMarks: AttrSpec.createOptional(),
    }
  }

  /**
   * The marks get into the state only when this registered update runs, so `inherited_text_marks`
   * is to be read after `updateState`, not straight after the JSON is parsed.
   */
  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    map.register(map.SELF_START, this.name, 'read_text_marks', null, node => {
      node.setState('inherited_text_marks', node.textMarksRaw)
      return STATE_UPDATE
    })
  }

  /**
   * `align` is replaced by what the node itself holds. Where it has none the key stays with
   * undefined, which `JSON.stringify` leaves out. The base method isn't called, so nothing that it
   * might add appears.
   */
  override renderAttrsJson(attrs: AttrValues, node: Node): AttrValues {
    return { ...attrs, align: own(node.attrs, 'align') }
  }

  override renderBlockStructure(node: Node, options: RenderOptions): RenderSpec {
    return ['p', this.renderAttrs(null, node, options), contentHole]
  }
}

/** Stands in a line and holds text of its own. */
class FieldType extends NonTextInlineType {
  override toRenderDOM(node: Node, options: RenderOptions): RenderSpec {
    return ['span', this.renderAttrs(null, node, options), contentHole]
  }
}

class DivType extends ContainerBlockType {
  override renderBlockStructure(node: Node, options: RenderOptions): RenderSpec {
    return ['div', this.renderAttrs(null, node, options), contentHole]
  }
}

class StrongType extends ToggleableCssMarkType {
  override get cssName(): string {
    return 'font-weight'
  }

  override get cssValue(): string {
    return 'bold'
  }

  override get cssDefaultValue(): string {
    return 'normal'
  }
}

class FontSizeType extends CssMarkType {
  override get attrs(): AttrMap {
    return { value: new AttrSpec({ default: 11, empty_value: 11 }) }
  }

  override get cssName(): string {
    return 'font-size'
  }

  /**
   * A mark with the value 9 gives `9pt`; the default gives `11pt`.
   */
  override getCssValue(mark: Mark): string {
    return `${mark.getValue()}pt`
  }
}

class LinkType extends MarkType {
  override get attrs(): AttrMap {
    return { value: new AttrSpec({ default: '' }) }
  }

  override get inclusiveBefore(): boolean {
    return false
  }
}

/**
 * Merges into the interface of the other module, for the compiler only. A name added to `testSpec`
 * isn't known here by itself: it has to be added to this union too.
 */
declare module '../schema/kinds.ts' {
  interface Kinds {
    readonly test: 'paragraph' | 'quote' | 'strong' | 'table' | 'table_cell' | 'table_row'
  }
}

/**
 * In the content rules `+` asks for at least one child and `*` allows none, so a quote or a cell
 * needs a block while a paragraph may be empty. A rule may name a node or a group from `groups`;
 * as `table` is in `block`, tables can stand in cells.
 */
export const testSpec: SchemaSpec = {
  name: 'test',
  version: 3,
  nodes: {
    doc: { type: RootType, content: 'block+' },
    paragraph: { type: StyledParagraphType, content: 'inline<_>*' },
    quote: { type: DivType, content: 'block+' },
    table: { type: DivType, content: 'table_row+' },
    table_row: { type: DivType, content: 'table_cell+' },
    table_cell: { type: DivType, content: 'block+' },
    text: { type: TextType },
    image: { type: ImageType },
    field: { type: FieldType, content: 'text<_>*' },
  },
  groups: { block: ['paragraph', 'quote', 'table'], inline: ['text', 'image', 'field'] },
  marks: [
    ['font_size', FontSizeType],
    ['strong', StrongType],
    ['link', LinkType],
  ],
}

export const testSchema = new TrackingSchema(testSpec)

/** A document from descriptions of its blocks, its derived state up to date. */
export function testDocument(...blocks: readonly NodeJson[]): RootNode {
  const root = testSchema.nodeFromJSON({ type: 'doc', content: blocks })
  // Narrows the type for the return below and stops a test early if `doc` is ever given a type
  // with another node class.
  if (!(root instanceof RootNode)) throw new Error('The document type makes other nodes.')
  return root.updateState()
}

/** A paragraph that holds just this text. */
export function paragraph(text = '', attrs?: AttrValues): NodeJson {
  // An empty string is falsy, so `paragraph()` gives just `{ type: 'paragraph' }` without a text
  // node, while `paragraph('a')` gets one text child. Attributes left out add no key, but an empty
  // object is kept.
  return {
    type: 'paragraph',
    ...(attrs && { attrs }),
    ...(text && { content: [{ type: 'text', text }] }),
  }
}
