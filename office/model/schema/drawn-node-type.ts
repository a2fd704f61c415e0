import type { AttrValues } from '../attrs/attr-values.ts'
import type { Fragment } from '../nodes/fragment.ts'
import type { Node } from '../nodes/node.ts'
import type { RenderAttrs, RenderSpec } from '../rendering/render-spec.ts'
import { parseJsonObjectSafe, stringifyJsonSafe } from '../values/safe-json.ts'
import type { NodeMatcher, ParsedNode } from './node-type.ts'
import { NodeTypeBase } from './node-type-base.ts'
import type { ParseContext, RunningParse } from './parse-context.ts'
import type { RenderOptions } from './render-options.ts'

/** The elements of one kind of node: how they are made of nodes, and read into nodes. */
export abstract class DrawnNodeType extends NodeTypeBase {
  get printable(): boolean {
    return true
  }

  // px between the node's edges and its content

  getLeftPaddingWidth(_node: Node): number {
    return 0
  }

  getRightPaddingWidth(_node: Node): number {
    return 0
  }

  getTopPaddingHeight(_node: Node): number {
    return 0
  }

  getBottomPaddingHeight(_node: Node): number {
    return 0
  }

  getPaddingHeight(node: Node): number {
    return this.getTopPaddingHeight(node) + this.getBottomPaddingHeight(node)
  }

  /** From tags or selectors to how such an element is read. */
  get matchDOMTag(): Readonly<Record<string, NodeMatcher>> | undefined {
    return undefined
  }

  parseDOM(dom: Element, context: ParseContext): ParsedNode {
    const attrs = this.parseAttrs(dom, context)
    const content = this.parseContent(dom, context)
    return content ? [attrs, content] : attrs
  }

  parseAttrs(dom: Element, context: ParseContext): AttrValues {
    const json = parseJsonObjectSafe(dom.getAttribute('data-orli-attrs'))
    let attrs: AttrValues = {}
    if (json) attrs = this.parseAttrsFromJson(attrs, json, context)
    attrs = this.parseAttrsFromDom(attrs, dom, context)
    return context.parser ? this.parseAttrsFromParser(attrs, context.parser, context) : attrs
  }

  parseAttrsFromJson(attrs: AttrValues, json: AttrValues, _context: ParseContext): AttrValues {
    return { ...attrs, ...json }
  }

  parseAttrsFromDom(attrs: AttrValues, _dom: Element, _context: ParseContext): AttrValues {
    return attrs
  }

  parseAttrsFromParser(
    attrs: AttrValues,
    _parser: RunningParse,
    _context: ParseContext,
  ): AttrValues {
    return attrs
  }

  parseContent(dom: Element, _context: ParseContext): Fragment | undefined {
    return this.parseContentOrli(dom)
  }

  /** The content that an element of the clipboard carries as JSON. Any page may have written it. */
  parseContentOrli(dom: Element): Fragment | undefined {
    const text = dom.getAttribute('data-orli-content')
    if (!text) return undefined
    try {
      const json: unknown = JSON.parse(text)
      return Array.isArray(json) ? this.schema.nodesFromJSON(json) : undefined
    } catch {
      return undefined
    }
  }

  /** The element's attributes: `attrs` and what the node and the target add. */
  renderAttrs(attrs: RenderAttrs | null, node: Node, options: RenderOptions): RenderAttrs {
    const rendered = this.renderAttrsDom({ ...attrs }, node, options)
    if (options.target === 'clipboard') return this.#renderAsJson(rendered, node, options)
    const printing = this.printable ? '' : 'DocEngine-non-printable'
    return { ...rendered, class: [this.className, printing, rendered.class] }
  }

  #renderAsJson(attrs: RenderAttrs, node: Node, options: RenderOptions): RenderAttrs {
    const content = this.renderContentOrli(node, options)
    const contentJson = content?.toJSON({ ...options, target: 'clipboard' })
    return {
      ...attrs,
      'data-orli-attrs': stringifyJsonSafe(this.renderAttrsJson({}, node, options)),
      'data-orli-content': stringifyJsonSafe(contentJson),
    }
  }

  renderAttrsDom(attrs: RenderAttrs, _node: Node, _options: RenderOptions): RenderAttrs {
    return attrs
  }

  /** The attributes that the clipboard gets as JSON, because they can't be read from the look of the element. */
  renderAttrsJson(attrs: AttrValues, _node: Node, _options: RenderOptions): AttrValues {
    return attrs
  }

  /** Content that the clipboard gets as JSON in addition to what it shows. */
  renderContentOrli(_node: Node, _options: RenderOptions): Fragment | undefined {
    return undefined
  }

  toDOM(node: Node, options: RenderOptions): RenderSpec | null {
    return options.target === 'clipboard'
      ? this.toCopyDOM(node, options)
      : this.toRenderDOM(node, options)
  }

  toRenderDOM(_node: Node, _options: RenderOptions): RenderSpec | null {
    throw new Error('Override me!')
  }

  toCopyDOM(node: Node, options: RenderOptions): RenderSpec | null {
    return this.toRenderDOM(node, options)
  }

  /** The element itself, or the first one inside it, that matches. */
  queryDom(dom: Element, selector: string, required: true): Element
  queryDom(dom: Element, selector: string, required?: boolean): Element | null
  queryDom(dom: Element, selector: string, required = false): Element | null {
    const found = dom.matches(selector) ? dom : dom.querySelector(selector)
    if (!found && required) {
      throw new RangeError(`There is no child matched with \`${selector}\`.`)
    }
    return found
  }
}
