/*
 * Draws the page-sized area behind the objects of a master, a layout or a slide. Size, color,
 * opacity and picture are read from the node's state, which the registered updates have to fill
 * before `toRenderDOM` runs. The variants differ mainly in the updates they register: a master
 * acts as a source, a slide as an heir, and a layout as both.
 */
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RenderAttrs, RenderSpec } from '#office/model/rendering/render-spec.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'
import type { StateMap } from '#office/model/state/state-map.ts'
import type { PageSize } from '#office/schema/node-state.ts'
import { mixinWrappedSvgHighlight } from '../highlights/outline-highlight.ts'
import {
  background,
  backgroundState,
  heirBackground,
  slideBackground,
  sourceBackground,
} from '../inheritance/background.ts'
import { registerUpdates } from '../state/register-updates.ts'
import { SlideTypeBase } from './slide-type-base.ts'

export const backgroundAttrs = {
  /** six hexadecimal digits without "#" */
  color: AttrSpec.optional,
  opacity: AttrSpec.optional,
  /** a picture, stretched over the whole page */
  file_id: AttrSpec.optional,
} satisfies AttrMap

export class BackgroundType extends mixinWrappedSvgHighlight(SlideTypeBase) {
  get isBackground(): boolean {
    return true
  }

  override get attrs(): AttrMap {
    return backgroundAttrs
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    registerUpdates(map, this, background)
  }

  /**
   * Reads the node's own attribute, while `toRenderDOM` takes `file_id` from the state. The two
   * need not agree.
   */
  override getFileId(node: Node): string | undefined {
    return node.attrs.file_id as string | undefined
  }

  override getHighlightSize(node: Node): PageSize {
    const { width = 0, height = 0 } = backgroundState(node)
    return { width, height }
  }

  override getHighlightSvgWrapperDOM(dom: Element): Element | null {
    return dom
  }

  /** For editors; nothing here calls it. */
  getCustomizeColors(node: Node): readonly string[] {
    // A missing or empty color gives an empty list, so a caller can loop over the result without a
    // check.
    const color = node.getAttrValue<string>('color')
    return color ? [color] : []
  }

  /** The slide's picture is loaded later. */
  override toRenderDOM(node: Node, options: RenderOptions): RenderSpec {
    // The defaults cover a state that lacks these values: the area is then 0 by 0 px and opaque.
    const { width = 0, height = 0, opacity = 1, color, file_id } = backgroundState(node)
    // A picture rules out the color: `background-color` is set only when there is no `file_id`. A
    // state of 960 by 540 with the color "ff0000" and no picture gives "960px", "540px" and
    // "#ff0000". With a picture, "100% 100%" stretches it to both sides of the page, whatever its
    // own proportions are.
    const inline_style = {
      position: 'absolute',
      width: `${width}px`,
      height: `${height}px`,
      opacity: String(opacity),
      ...(color && !file_id && { 'background-color': `#${color}` }),
      ...(file_id && { 'background-size': '100% 100%', 'background-repeat': 'no-repeat' }),
    }
    const attrs = { class: 'orli-o-slide-background', inline_style }
    return ['div', this.renderAttrs(attrs, node, options)]
  }
}

/**
 * A master gets real defaults, opaque white, where the attributes it builds on leave both values
 * optional. `file_id` stays optional here too.
 */
const masterBackgroundAttrs = AttrSpec.mergeTypeAttrs(backgroundAttrs, {
  color: AttrSpec.create({ default: 'ffffff' }),
  opacity: AttrSpec.create({ default: 1 }),
})

export class MasterBackgroundType extends BackgroundType {
  get isMasterBackground(): boolean {
    return true
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    registerUpdates(map, this, sourceBackground)
  }

  override get attrs(): AttrMap {
    return masterBackgroundAttrs
  }
}

export class LayoutBackgroundType extends BackgroundType {
  get isLayoutBackground(): boolean {
    return true
  }

  /**
   * A layout stands in the middle of the chain, so it needs both sets: one to take a background
   * over, the other to pass changes on.
   */
  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    registerUpdates(map, this, heirBackground)
    registerUpdates(map, this, sourceBackground)
  }
}

/** `ref` marks a picture that is still being prepared. */
export const slideBackgroundAttrs = { ...backgroundAttrs, ref: AttrSpec.optional } satisfies AttrMap

export class SlideBackgroundType extends BackgroundType {
  get isSlideBackground(): boolean {
    return true
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    registerUpdates(map, this, heirBackground)
    registerUpdates(map, this, slideBackground)
  }

  override get attrs(): AttrMap {
    return slideBackgroundAttrs
  }

  /**
   * `ref` comes from the node's own attributes, not from the state, so it speaks for this slide
   * alone.
   */
  override renderAttrsDom(attrs: RenderAttrs, node: Node, options: RenderOptions): RenderAttrs {
    return { ...super.renderAttrsDom(attrs, node, options), ref: node.attrs.ref }
  }
}
