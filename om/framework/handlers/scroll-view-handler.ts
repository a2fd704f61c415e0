/*
 * Lets a paper view be scrolled by key. The bindings fetch the scrollable from the item view at
 * each press, so they also suit a view that appears or changes later.
 */
import type { KeyBindings } from '#om/framework/input/key-map.ts'
import type { BaseItem } from '#om/shell/items/base-item.ts'
import type { ScrollableComponent } from '../components/scrollable-component.ts'
import { scrollKeyBindings } from '../input/scroll-keys.ts'
import { PaperViewHandler } from './paper-view-handler.ts'

/** Scrolls by key. */
export abstract class ScrollViewHandler<
  Item extends BaseItem = BaseItem,
  Preview = unknown,
  Component extends ScrollableComponent = ScrollableComponent,
> extends PaperViewHandler<Item, Preview, Component> {
  override createHotkeyMapping(): KeyBindings {
    // Spread last, the scroll keys win over inherited bindings of the same name.
    return {
      ...super.createHotkeyMapping(),
      ...scrollKeyBindings(() => this.getItemView()?.getScrollable()),
    }
  }
}
