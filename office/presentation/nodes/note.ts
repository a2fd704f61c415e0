/*
 * Defines the block for a slide's notes, an editable text with lists and a scroller of its own. It
 * is rendered as an outer element with one content element, which holds the editable area, the
 * default text and the indicators. The finders take the same way down: first to the content
 * element, then to a part by its name in `contentParts`.
 */
import { drawingSpecs } from '#office/drawing/drawing-specs.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { DrawnParts } from '#office/model/rendering/drawn-parts.ts'
import {
  contentHole,
  type RenderAttrs,
  type RenderSpec,
} from '#office/model/rendering/render-spec.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'
import type { StateMap } from '#office/model/state/state-map.ts'
import { ContentEditable } from '#office/schema/containers/content-editable.ts'
import {
  IndependentScroller,
  type ScrollerInfo,
} from '#office/schema/containers/independent-scroller.ts'
import { ListContainer } from '#office/schema/lists/list-container.ts'
import { noteLines } from '../floating/text-place.ts'
import { registerUpdates } from '../state/register-updates.ts'
import { DefaultTextWrapper } from './default-text-wrapper.ts'
import { SlideTypeBase } from './slide-type-base.ts'

/**
 * Applied from the inside out: `ContentEditable` extends the base first and `ListContainer` comes
 * last, so its members win where several of them define the same one.
 */
const NoteBase = ListContainer(
  IndependentScroller(DefaultTextWrapper(ContentEditable(SlideTypeBase))),
)

const contentParts = new DrawnParts('editableArea', 'defaultText', 'indicators')

/** What the speaker of a slide has to say. Viewers don't show it. */
export class NoteType extends NoteBase {
  get isNote(): boolean {
    return true
  }

  override get printable(): boolean {
    return false
  }

  /** Coordinates of the pointer don't go through the view's event "transformClientCoords" first. */
  get coordsFixed(): boolean {
    return true
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    // The list updates come from the mixin and are registered by this explicit call, ahead of the
    // note's own lines.
    this.registerListContainer(map)
    registerUpdates(map, this, noteLines)
  }

  override getScrollerInfo(dom: Element): ScrollerInfo {
    // The content element scrolls, not the outer one. This expects an element drawn by
    // `toRenderDOM`, which has that child.
    return { dom: this.getContentDOM(dom)!, threshold: 0, margin: 0 }
  }

  getContentDOM(dom: Element): Element | null {
    return dom.firstElementChild
  }

  getEditableAreaDOM(dom: Element): Element | null {
    return contentParts.find(this.getContentDOM(dom), 'editableArea')
  }

  override getDefaultTextWrapperAttrs(): RenderAttrs {
    // Taken out of the flow, so the default text doesn't push the editable area or take room from
    // it.
    return { inline_style: { position: 'absolute', left: '0px', top: '0px' } }
  }

  getCursorWrapperDOM(dom: Element): Element | null {
    // The cursor is drawn in the same wrapper as the other indicators.
    return this.getIndicatorWrapperDOM(dom)
  }

  override getIndicatorWrapperDOM(dom: Element): Element | null {
    return contentParts.find(this.getContentDOM(dom), 'indicators')
  }

  override toRenderDOM(node: Node, options: RenderOptions): RenderSpec {
    const area = {
      class: 'orli-o-slide-note-edit-area',
      orliedit: 'true',
      inline_style: { width: '100%', height: '100%' },
    }
    // The node's children are rendered at `contentHole`, inside the editable element; the default
    // text and the indicators stay beside it and so aren't part of the edited content.
    const children = contentParts.draw({
      editableArea: ['div', area, contentHole],
      defaultText: this.toDefaultTextWrapperDOM(node),
      indicators: drawingSpecs.createIndicatorWrapper(0, 0),
    })
    // The content element has to stay the first child, since `getContentDOM` takes whatever
    // element comes first.
    return [
      'div',
      this.renderAttrs(null, node, options),
      ['div', { class: 'orli-o-slide-note-content' }, ...children],
    ]
  }
}
