/*
 * Defines the inline chart object: its attributes and its way to and from the DOM. Rendering
 * writes the data and config as JSON into a span and the size into its inline style, and parsing
 * reads them back from the same places, so a change to one side needs the same change on the
 * other.
 */
import { randomId } from '#common/random-id.ts'
import type { InlineBorder } from '#common/text/lines/inline-items.ts'
import { createDefaultData, ensureData, usualChartSize } from '#office/drawing/chart/chart-data.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap, AttrValues } from '#office/model/attrs/attr-values.ts'
import { uniqueDomId } from '#office/model/dom/unique-id.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RenderAttrs, RenderSpec } from '#office/model/rendering/render-spec.ts'
import { addInlineStyle } from '#office/model/schema/add-inline-style.ts'
import { InlineObjectType, type ObjectSize } from '#office/model/schema/inline-types.ts'
import type { NodeMatcher } from '#office/model/schema/node-type.ts'
import type { ParseContext } from '#office/model/schema/parse-context.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'
import { parseJsonListSafe, parseJsonObjectSafe } from '#office/model/values/safe-json.ts'
import { describedAs, description } from './description.ts'
import { borderAround, objectPadding, readObjectSize } from './object-size.ts'

export const chartAttrs = {
  /** Names the chart's element. */
  orlichart: AttrSpec.create({ default: () => randomId(), copyable: 0 }),
  /** the first row and column hold labels */
  data: AttrSpec.create({ default: createDefaultData, normalizer: ensureData }),
  config: AttrSpec.optional,
  alt: description,
  width: AttrSpec.create({ default: `${usualChartSize.width}px` }),
  height: AttrSpec.create({ default: `${usualChartSize.height}px` }),
} satisfies AttrMap

export class ChartType extends InlineObjectType {
  get isChart(): boolean {
    return true
  }

  /** height over width, for apps */
  get sizeRatio(): number {
    // Taken from the usual size, not from a node: a chart that was resized still reports this
    // ratio.
    return usualChartSize.height / usualChartSize.width
  }

  override get attrs(): AttrMap {
    return chartAttrs
  }

  override getObjectSize(node: Node): ObjectSize {
    return readObjectSize(node)
  }

  override getObjectBorder(): InlineBorder {
    return borderAround
  }

  /**
   * The attribute decides, not the tag alone: a span without `orlichart` isn't matched here.
   */
  override get matchDOMTag(): Readonly<Record<string, NodeMatcher>> {
    return { 'span[orlichart]': (dom, context) => this.parseDOM(dom, context) }
  }

  /**
   * What is read here comes after the inherited attributes and wins over them. An absent or empty
   * `orlichart` gets a new id made for this DOM document. The size comes from the inline style
   * alone, so a span sized by a style sheet gives empty strings.
   */
  override parseAttrsFromDom(attrs: AttrValues, dom: Element, context: ParseContext): AttrValues {
    const { style } = dom as HTMLElement
    return {
      ...super.parseAttrsFromDom(attrs, dom, context),
      data: parseJsonListSafe(dom.getAttribute('data-data')) ?? null,
      config: parseJsonObjectSafe(dom.getAttribute('config')) ?? null,
      orlichart: dom.getAttribute('orlichart') || uniqueDomId(dom.ownerDocument, 'orlichart'),
      width: style.width,
      height: style.height,
    }
  }

  /**
   * Width and height are stored with their unit, as the `px` of the defaults shows, and go into
   * the style as they are.
   */
  override renderAttrsDom(attrs: RenderAttrs, node: Node, options: RenderOptions): RenderAttrs {
    const { orlichart, data, config, width, height } = node.attrs
    const given = {
      ...super.renderAttrsDom(attrs, node, options),
      orlichart,
      'data-data': JSON.stringify(data),
      config: JSON.stringify(config),
      ...describedAs(node),
    }
    // The clipboard's copy carries the size without the padding that is added for other targets.
    const padding = options.target === 'clipboard' ? {} : objectPadding
    return addInlineStyle(given, { width: String(width), height: String(height), ...padding })
  }

  override toRenderDOM(node: Node, options: RenderOptions): RenderSpec {
    return ['span', this.renderAttrs(null, node, options)]
  }
}
