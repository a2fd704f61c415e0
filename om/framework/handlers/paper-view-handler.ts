/*
 * Adds a print button and the Space key bindings to what zoomable content already has. The static
 * list feeds the button table and the two mappings feed the key maps, all read while the handler
 * is being constructed.
 */
import type { KeyBindings } from '#om/framework/input/key-map.ts'
import type { BaseItem } from '#om/shell/items/base-item.ts'
import { ViewerAction } from '#om/shell/types/viewer-action.ts'
import type { ZoomableComponent } from '../components/zoomable-component.ts'
import { spaceKeyDownBindings, spaceKeyUpBindings } from '../stores/hand-tool.ts'
import { ZoomableViewHandler } from './zoomable-view-handler.ts'

/** Shows content on paper: it can be printed, and dragged while Space is held. */
export abstract class PaperViewHandler<
  Item extends BaseItem = BaseItem,
  Preview = unknown,
  Component extends ZoomableComponent = ZoomableComponent,
> extends ZoomableViewHandler<Item, Preview, Component> {
  static override getVisibleActions(): readonly string[] {
    return [...ZoomableViewHandler.getVisibleActions(), ViewerAction.PRINT]
  }

  override createHotkeyMapping(): KeyBindings {
    // Spread last, so these win where an inherited binding uses the same key.
    return { ...super.createHotkeyMapping(), ...spaceKeyDownBindings() }
  }

  override createKeyUpMapping(): KeyBindings {
    return { ...super.createKeyUpMapping(), ...spaceKeyUpBindings() }
  }
}
