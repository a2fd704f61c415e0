/*
 * Adds zoom keys to a component view and passes each zoom on to the current item view, if there is
 * one.
 */
import type { KeyBindings } from '#om/framework/input/key-map.ts'
import type { BaseItem } from '#om/shell/items/base-item.ts'
import type { ZoomableComponent } from '../components/zoomable-component.ts'
import { zoomKeyBindings } from '../input/zoom-keys.ts'
import { ComponentViewHandler } from './component-view-handler.ts'

/** Zooms by key, and cleans the component up when its item leaves the view. */
export abstract class ZoomableViewHandler<
  Item extends BaseItem = BaseItem,
  Preview = unknown,
  Component extends ZoomableComponent = ZoomableComponent,
> extends ComponentViewHandler<Item, Preview, Component> {
  override createHotkeyMapping(): KeyBindings {
    // The zoom callbacks return nothing, which `dispatchKey` counts as handled, so the browser's
    // own zoom is cancelled even without a view.
    return {
      ...super.createHotkeyMapping(),
      ...zoomKeyBindings(
        () => this.onZoomIn(),
        () => this.onZoomOut(),
      ),
    }
  }

  onZoomOut(): void {
    this.getItemView()?.zoomOut()
  }

  onZoomDisplay(): void {
    this.getItemView()?.zoomDisplay()
  }

  onZoomIn(): void {
    this.getItemView()?.zoomIn()
  }

  protected override _switchStateIdle(id: number, item: Item): void {
    // Runs before the inherited step, so the component is cleaned up before that changes any
    // state.
    this.getItemView()?.cleanup()
    super._switchStateIdle(id, item)
  }
}
