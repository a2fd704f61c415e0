/*
 * Draws an inline node that stands for a file and tells the layout how much room it takes.
 * `file_type` decides between a span with the file's name and a span around an `img`. Sizes stay
 * CSS text in the attributes and become px in `readObjectSize` when the node is measured. The room
 * around the object is told by `getObjectBorder` and drawn as a border or padding of the same
 * width, so these have to change together.
 */
import { objectBorder } from '#common/text/engine-measures.ts'
import type { InlineBorder } from '#common/text/lines/inline-items.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap, AttrValues } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RenderSpec } from '#office/model/rendering/render-spec.ts'
import { addInlineStyle } from '#office/model/schema/add-inline-style.ts'
import { InlineObjectType, type ObjectSize } from '#office/model/schema/inline-types.ts'
import type { NodeMatcher } from '#office/model/schema/node-type.ts'
import type { ParseContext } from '#office/model/schema/parse-context.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'
import { borderAround, objectPadding, readObjectSize } from './object-size.ts'

/**
 * Being empty by default, a `file_id` that was not given counts as false in `#renderFile`.
 */
const text = AttrSpec.create({ default: '' })

const imageAttrs = {
  /** The address of a pasted image. It is never drawn: elements only get the `file_id`. */
  src: text,
  alt: text,
  ref: text,
  file_id: text,
  /** "binary": a file that shows its name alone; "temp": a picture that isn't ready yet; anything else: a picture */
  file_type: AttrSpec.create({ default: 'binary' }),
  /** JSON, kept as it is */
  config: text,
  /** CSS lengths */
  width: text,
  height: text,
} satisfies AttrMap

/** A file among the text: a picture of older documents, or the name of another kind of file. */
export class ImageType extends InlineObjectType {
  get isImage(): boolean {
    return true
  }

  /** For apps; of node types, nothing here reads it. */
  get hasCss(): boolean {
    return true
  }

  override get attrs(): AttrMap {
    return imageAttrs
  }

  override getFileId(node: Node): string {
    return node.attrs.file_id as string
  }

  override getObjectSize(node: Node): ObjectSize {
    return readObjectSize(node)
  }

  override getObjectBorder(): InlineBorder {
    return borderAround
  }

  override get matchDOMTag(): Readonly<Record<string, NodeMatcher>> {
    return { 'img[src]': (dom, context) => this.parseDOM(dom, context) }
  }

  override parseAttrsFromDom(attrs: AttrValues, dom: Element, context: ParseContext): AttrValues {
    // This is the inline style alone: an `img` with a `width` attribute but no such style gets an
    // empty width.
    const { style } = dom as HTMLElement
    // The own values come after those of the base type and so win over them. A missing attribute
    // gives null, except for `ref`, which becomes an empty string.
    return {
      ...super.parseAttrsFromDom(attrs, dom, context),
      src: dom.getAttribute('src'),
      alt: dom.getAttribute('alt'),
      ref: dom.getAttribute('ref') ?? '',
      file_id: dom.getAttribute('file-id'),
      file_type: dom.getAttribute('file-type'),
      config: dom.getAttribute('graph-config'),
      width: style.width,
      height: style.height,
    }
  }

  override toRenderDOM(node: Node, options: RenderOptions): RenderSpec {
    return node.attrs.file_type === 'binary'
      ? this.#renderFile(node, options)
      : this.#renderPicture(node, options)
  }

  #renderFile(node: Node, options: RenderOptions): RenderSpec {
    const attrs = this.renderAttrs({ orliimg: 'true' }, node, options)
    const { file_id, alt } = node.attrs
    // Without a `file_id` the span stays empty, even if there is an `alt`.
    const name = file_id ? String(alt) : ''
    return ['span', addInlineStyle(attrs, { border: `${objectBorder}px solid transparent` }), name]
  }

  #renderPicture(node: Node, options: RenderOptions): RenderSpec {
    const { file_id, file_type, alt, config } = node.attrs
    const size = { width: String(node.attrs.width), height: String(node.attrs.height) }
    // A copy goes without the padding, which only matches the room that the layout keeps.
    const padding = options.target === 'clipboard' ? {} : objectPadding
    const attrs = this.renderAttrs({ orliimg: 'true', 'pm-ignore': 'true' }, node, options)
    // An absolutely placed `img` gives its parent no size, so the span below repeats the width and
    // height.
    const picture = {
      'file-id': file_id,
      'file-type': file_type,
      alt,
      'graph-config': config,
      inline_style: { display: 'block', position: 'absolute', ...size },
    }
    return [
      'span',
      addInlineStyle(attrs, { position: 'relative', ...size, ...padding }),
      ['img', picture],
    ]
  }
}
