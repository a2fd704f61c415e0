import type { KeyBindings } from '#common/key-map.ts'
import type { BaseItem } from '#om/shell/items/base-item.ts'
import { useViewStore } from '#om/shell/stores/view.ts'
import type { Scrollable } from '../components/scrollable.ts'
import type { ScrollableComponent } from '../components/scrollable-component.ts'
import { PaperViewHandler } from './paper-view-handler.ts'

/** px that an arrow key scrolls by */
const lineStep = 40

/** Scrolls by key. */
export abstract class ScrollViewHandler<
  Item extends BaseItem = BaseItem,
  Preview = unknown,
  Component extends ScrollableComponent = ScrollableComponent,
> extends PaperViewHandler<Item, Preview, Component> {
  override createHotkeyMapping(): KeyBindings {
    const scroll = (move: (scrollable: Scrollable) => void) => () => {
      const scrollable = this.getItemView()?.getScrollable()
      if (scrollable) move(scrollable)
    }
    return {
      ...super.createHotkeyMapping(),
      Up: scroll(view => view.scrollBy(0, -lineStep)),
      Down: scroll(view => view.scrollBy(0, lineStep)),
      PageUp: scroll(view => view.scrollBy(0, -useViewStore().height)),
      PageDown: scroll(view => view.scrollBy(0, useViewStore().height)),
      Home: scroll(view => view.scrollTo(0, 0)),
      End: scroll(view => view.scrollTo(0, Number.POSITIVE_INFINITY)),
    }
  }
}
