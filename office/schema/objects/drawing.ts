import { randomId } from '#common/random-id.ts'
import { type DrawingConfig, liesOverText } from '#office/drawing/geometry/drawing-config.ts'
import { DrawingGeometryInfo } from '#office/drawing/geometry/drawing-geometry-info.ts'
import { shapeTypeOfPreset } from '#office/drawing/geometry/shape-types.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap, AttrValues } from '#office/model/attrs/attr-values.ts'
import { Fragment } from '#office/model/nodes/fragment.ts'
import type { Node } from '#office/model/nodes/node.ts'
import {
  contentHole,
  type RenderAttrs,
  type RenderSpec,
} from '#office/model/rendering/render-spec.ts'
import { InlineObjectType, type ObjectSize } from '#office/model/schema/inline-types.ts'
import type { NodeMatcher } from '#office/model/schema/node-type.ts'
import type { ParseContext } from '#office/model/schema/parse-context.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'
import type { StateMap } from '#office/model/state/state-map.ts'
import { isRecord } from '#office/model/values/records.ts'
import { parseJsonObjectSafe } from '#office/model/values/safe-json.ts'
import { drawingState } from '../node-state.ts'
import { describedAs, description } from './description.ts'

export const drawingAttrs = {
  id: AttrSpec.create({ default: () => randomId(), copyable: 0 }),
  config: AttrSpec.create({ default: {}, normalizer: value => (isRecord(value) ? value : null) }),
  alt: description,
} satisfies AttrMap

/** What is drawn from a geometry: shapes, connectors and pictures, in a line of text or floating. */
export class Drawing extends InlineObjectType {
  static override getSelfPropertyName(): string {
    return 'Drawing'
  }

  override get attrs(): AttrMap {
    return drawingAttrs
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    map.register(map.SELF_START, this.name, 'set_geometry', null, setGeometry)
  }

  /** See `liesOverText`. */
  liesOverText(node: Node): boolean {
    return liesOverText(configOf(node))
  }

  /** px that the drawing takes in its line, its padding included */
  override getObjectSize(node: Node): ObjectSize {
    if (this.liesOverText(node)) return { width: 0, height: 0 }
    const rect = drawingState(node).geometryInfo?.getPaddingRect()
    // A drawing that is lowered has less than no padding below: it reaches under its line.
    const depth = Math.max(0, -(configOf(node).paddingBottom ?? 0))
    return { width: rect?.w ?? 0, height: rect?.h ?? 0, ...(depth > 0 && { depth }) }
  }

  /** For editors; nothing here calls it. */
  getCustomizeColors(node: Node): readonly unknown[] {
    const { fill, stroke } = configOf(node)
    return [fill, stroke]
  }

  override get matchDOMTag(): Readonly<Record<string, NodeMatcher>> {
    return {
      [`span[data-orli-schema="doc:${this.name}"]`]: (dom, context) => this.parseDOM(dom, context),
    }
  }

  override parseAttrsFromDom(attrs: AttrValues, dom: Element, context: ParseContext): AttrValues {
    const config = parseJsonObjectSafe(dom.getAttribute('graph-config')) ?? {}
    const { prst, type } = config
    const shapeType =
      !type && prst && typeof prst === 'string' ? shapeTypeOfPreset(prst) : undefined
    return {
      ...super.parseAttrsFromDom(attrs, dom, context),
      id: dom.getAttribute('orligraph') || randomId(),
      config: shapeType ? { ...config, type: shapeType } : config,
    }
  }

  override renderAttrsDom(attrs: RenderAttrs, node: Node, options: RenderOptions): RenderAttrs {
    return {
      ...super.renderAttrsDom(attrs, node, options),
      class: 'orli-o-doc-pm-drawing',
      // What is pasted gets an id of its own.
      orligraph: options.target === 'clipboard' ? '' : node.attrs.id,
      'data-orli-schema': `doc:${this.name}`,
      'graph-config': JSON.stringify(configOf(node)),
      // A shape with a text is read by that.
      ...(!node.containTextDescendants() && describedAs(node)),
    }
  }

  override toRenderDOM(node: Node, options: RenderOptions): RenderSpec {
    return ['span', this.renderAttrs(null, node, options)]
  }
}

export class Shape extends Drawing {
  static override getSelfPropertyName(): string {
    return 'Shape'
  }

  /** A shape's text can't hold shapes, so those that a copy brings along go. */
  override parseContentOrli(dom: Element): Fragment | undefined {
    const content = super.parseContentOrli(dom)
    return content && withoutShapes(content)
  }

  override renderContentOrli(node: Node): Fragment {
    return node.content
  }

  override toRenderDOM(node: Node, options: RenderOptions): RenderSpec {
    return ['span', this.renderAttrs(null, node, options), ['div', contentHole]]
  }

  override toCopyDOM(node: Node, options: RenderOptions): RenderSpec {
    return ['span', this.renderAttrs(null, node, options), contentHole]
  }
}

export class Connector extends Drawing {
  static override getSelfPropertyName(): string {
    return 'Connector'
  }
}

export class Picture extends Drawing {
  static override getSelfPropertyName(): string {
    return 'Picture'
  }

  override getFileId(node: Node): string | undefined {
    return configOf(node).file_id
  }

  override renderAttrsDom(attrs: RenderAttrs, node: Node, options: RenderOptions): RenderAttrs {
    // Whoever parses the element takes what is in it, not the element itself.
    return { ...super.renderAttrsDom(attrs, node, options), 'pm-ignore': 'self' }
  }
}

function configOf(node: Node): DrawingConfig {
  return node.attrs.config as DrawingConfig
}

/** A drawing is drawn again when it gets another record of its geometry, so the record stays as long as the attributes. */
function setGeometry(node: Node): void {
  const isCurrent = drawingState(node).geometryInfo && node.getState('cached_attrs') === node.attrs
  if (isCurrent) return
  const config = { ...configOf(node), schema: node.type.name }
  node.setState('geometryInfo', DrawingGeometryInfo.createFromShape(config))
}

function withoutShapes(content: Fragment): Fragment {
  const kept = content.content
    .filter(node => !node.is('Shape'))
    .map(node => {
      const inside = withoutShapes(node.content)
      return inside === node.content ? node : node.copy(inside)
    })
  const isSame =
    kept.length === content.childCount && kept.every((node, i) => node === content.child(i))
  return isSame ? content : Fragment.from(kept)
}
