/*
 * Draws the page-sized layer that holds the objects of a master, a layout or a slide, with an
 * empty layer for cursors beside it. The page size reaches the node's state when its update
 * starts, and rendering reads it from there. Drawing and lookup share `parts`, so both go by the
 * same two names. On masters and layouts, further updates pass changes on to the pages that
 * inherit from them.
 */
import type { Node } from '#office/model/nodes/node.ts'
import { DrawnParts } from '#office/model/rendering/drawn-parts.ts'
import { contentHole, type RenderSpec } from '#office/model/rendering/render-spec.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'
import type { StateMap } from '#office/model/state/state-map.ts'
import { StateUpdater } from '#office/model/state/state-updater.ts'
import { takePageSize } from '../state/page-size.ts'
import type { PresentationState } from '../state/presentation-state.ts'
import { registerUpdates, type SlideUpdates } from '../state/register-updates.ts'
import { updateIfChildrenChanged } from '../state/slide-updates.ts'
import { SlideTypeBase } from './slide-type-base.ts'

const parts = new DrawnParts('contentWrapper', 'cursorWrapper')

/** Holds the objects of a master, a layout or a slide, the topmost last. */
export class ContentContainerType extends SlideTypeBase {
  /**
   * A subclass that doesn't override this goes by the name of its parent.
   */
  static getSelfPropertyName(): string {
    return 'ContentContainer'
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    registerUpdates(map, this, { UPDATE_START: { set_page_size: takePageSize } })
  }

  /** The element that the objects are in. */
  getContentWrapperDOM(dom: Element): Element | null {
    return parts.find(dom, 'contentWrapper')
  }

  getCursorWrapperDOM(dom: Element): Element | null {
    return parts.find(dom, 'cursorWrapper')
  }

  // For editors; nothing here calls these two.

  showOverflowContent(node: Node): void {
    this.#setOverflow(node, 'visible')
  }

  hideOverflowContent(node: Node): void {
    this.#setOverflow(node, 'hidden')
  }

  /**
   * Does nothing when the node has no element yet or the wrapper isn't found. The style goes
   * straight to the element and isn't kept on the node, so an element rendered anew starts without
   * it.
   */
  #setOverflow({ dom }: Node, overflow: string): void {
    const wrapper = dom && this.getContentWrapperDOM(dom)
    if (wrapper) (wrapper as HTMLElement).style.overflow = overflow
  }

  override toRenderDOM(node: Node, options: RenderOptions): RenderSpec {
    // One style serves both the outer `div` and the content wrapper, so the two cover the same
    // area: with a state of 960 by 540, both are "960px" wide and "540px" high. Without a size in
    // the state, both shrink to 0 px.
    const inline_style = {
      position: 'absolute',
      width: `${node.getState('width', 0)}px`,
      height: `${node.getState('height', 0)}px`,
    }
    const className = 'orli-o-slide-content-container'
    // The hole is in the inner wrapper, so the objects are rendered there and the cursor layer
    // stays outside them. That is why hiding the overflow of the objects doesn't cut off the
    // cursors.
    const children = parts.draw({
      contentWrapper: ['div', { class: `${className}-content`, inline_style }, contentHole],
      cursorWrapper: ['div'],
    })
    return ['div', this.renderAttrs({ class: className, inline_style }, node, options), ...children]
  }
}

/** On masters and layouts, whose placeholders others inherit from. */
const sourceObjects: SlideUpdates = {
  UPDATE_START: { find_changed_objects: updateIfChildrenChanged },
  INHERITED_START: { find_inherit_content_container: markHeirs },
}

export class MasterContentContainerType extends ContentContainerType {
  static override getSelfPropertyName(): string {
    return 'MasterContentContainer'
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    registerUpdates(map, this, sourceObjects)
  }
}

export class LayoutContentContainerType extends ContentContainerType {
  static override getSelfPropertyName(): string {
    return 'LayoutContentContainer'
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    registerUpdates(map, this, sourceObjects)
  }
}

export class SlideContentContainerType extends ContentContainerType {
  static override getSelfPropertyName(): string {
    return 'SlideContentContainer'
  }
}

/**
 * Passes the content containers of the inheriting pages to `maybeInherited` and returns its
 * result. No heirs means an empty list. `sourceObjects` uses this function further up while the
 * module loads, which works because function declarations are hoisted; as a `const` it would throw
 * there.
 */
function markHeirs(node: Node, state: PresentationState): number {
  const heirs = state.getInheritSlide() ?? []
  return StateUpdater.maybeInherited(
    node,
    heirs.map(heir => heir.getContentContainerNode()),
  )
}
