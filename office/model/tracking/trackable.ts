import { own } from '#common/own.ts'
import { AttrSpec } from '../attrs/attr-spec.ts'
import type { AttrMap, AttrValues } from '../attrs/attr-values.ts'
import type { JsonConversionOptions } from '../marks/json-conversion.ts'
import { hasSelfPropertyName } from '../mixins/self-property-name.ts'
import type { Node } from '../nodes/node.ts'
import type { RenderAttrs } from '../rendering/render-spec.ts'
import type { NodeTypeClass } from '../schema/node-type.ts'
import type { RenderOptions } from '../schema/render-options.ts'
import { emptyArray } from '../values/empty.ts'
import { leavesTrackings } from './leaves-trackings.ts'
import {
  commonTrackingIds,
  formatTrackingIds,
  parseTrackingIds,
  type TrackingIds,
} from './tracking-ids.ts'

const trackingSpec = new AttrSpec({
  optional: true,
  empty_value: emptyArray,
  settable: false,
  normalizer: value => {
    const ids = typeof value === 'string' ? parseTrackingIds(value) : value
    return Array.isArray(ids) && ids.length > 0 ? ids : null
  },
})

/** The comments on the whole node as one object. */
const trackingSelf = trackingSpec
const selfAttrs: AttrMap = { trackingSelf }
/** `trackingLeaf` has the comments on a range of content that takes in the leaf. */
const leafAttrs = { trackingSelf, trackingLeaf: trackingSpec } satisfies AttrMap

/**
 * Comments that cover the start of a block needn't cover its end. If it is split, `trackingEnd` goes to the second
 * part.
 */
const containerAttrs = {
  trackingSelf,
  trackingStart: trackingSpec,
  trackingEnd: trackingSpec.copy({ backward: true }),
} satisfies AttrMap

/** The attributes that say which comments speak of a node. */
export type TrackingAttr = keyof typeof leafAttrs | keyof typeof containerAttrs

/** A node type whose nodes keep the ids of the comments that speak of them. */
export function Trackable(Base: NodeTypeClass, isLeaf: boolean): NodeTypeClass {
  if (hasSelfPropertyName(Base, 'Text')) throw new Error('Unable to mixin Trackable to Text.')

  return class TrackableType extends Base {
    static getSelfPropertyName(): string {
      return 'Trackable'
    }

    get trackingAttrs(): AttrMap {
      if (this.isInline || !this.is('EditableType')) return selfAttrs
      return isLeaf ? leafAttrs : containerAttrs
    }

    get trackingAttrsList(): readonly TrackingAttr[] {
      return Object.keys(this.trackingAttrs) as TrackingAttr[]
    }

    get defaultTrackingAttrs(): AttrValues {
      return AttrSpec.emptyAttrs(this.trackingAttrs)
    }

    override get attrs(): AttrMap {
      return { ...super.attrs, ...this.trackingAttrs }
    }

    override getFreezeList(): string[] {
      return [
        'trackingAttrs',
        'trackingAttrsList',
        'defaultTrackingAttrs',
        ...super.getFreezeList(),
      ]
    }

    override computeJsonConversionAttrs(node: Node, options: JsonConversionOptions): AttrValues {
      const attrs = super.computeJsonConversionAttrs(node, options)
      if (!leavesTrackings(options) || !this.trackingAttrsList.some(name => own(attrs, name))) {
        return attrs
      }
      return Object.fromEntries(
        Object.entries(attrs).filter(([name]) => !Object.hasOwn(this.trackingAttrs, name)),
      )
    }

    override renderAttrsJson(attrs: AttrValues, node: Node, options: RenderOptions): AttrValues {
      const rendered = super.renderAttrsJson(attrs, node, options)
      if (leavesTrackings(options)) return rendered
      const filled = this.trackingAttrsList
        .map(name => [name, getTrackingAttr(node, name)] as const)
        .filter(([, ids]) => ids.length > 0)
      return { ...rendered, ...Object.fromEntries(filled) }
    }

    override renderAttrsDom(attrs: RenderAttrs, node: Node, options: RenderOptions): RenderAttrs {
      const rendered = super.renderAttrsDom(attrs, node, options)
      if (options.target === 'clipboard' || this.isInline) return rendered
      return { ...rendered, 'data-orli-comment': formatTrackingIds(this.#shownIds(node)) }
    }

    /** The comments that the node's own element shows. */
    #shownIds(node: Node): TrackingIds {
      if (!this.is('EditableType')) return getTrackingAttr(node, 'trackingSelf')
      if (isLeaf) return getTrackingAttr(node, 'trackingLeaf')
      const ids = getTrackingAttr(node, 'trackingEnd')
      return this.isTextblock ? ids : commonTrackingIds(getTrackingAttr(node, 'trackingStart'), ids)
    }
  }
}

/** Empty for nodes that aren't trackable, too: they have none of these attributes. */
export function getTrackingAttr(node: Node, name: TrackingAttr): TrackingIds {
  return (own(node.attrs, name) as TrackingIds | undefined) ?? emptyArray
}
