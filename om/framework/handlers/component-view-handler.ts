import type { BaseItem } from '#om/shell/items/base-item.ts'
import type { ViewComponent } from '../components/view-component.ts'
import type { ComponentStore } from '../stores/type-stores.ts'
import { PrintableViewHandler } from './printable-view-handler.ts'

/** What the component's `initData` takes. */
export type InitData<Component> = Component extends { initData(data: infer Data): unknown }
  ? Data
  : never

/** Reaches the component that draws the type's items, which the type's item view mounts. */
export abstract class ComponentViewHandler<
  Item extends BaseItem = BaseItem,
  Preview = unknown,
  Component extends ViewComponent = ViewComponent,
> extends PrintableViewHandler<Item, Preview> {
  abstract getComponentStore(): ComponentStore<Component>

  /** What `initData` of the component is given for an item. */
  abstract getInitDataConfig(item: Item, preview: Preview): InitData<Component>

  /** Null until the item view has mounted the component. */
  getItemView(): Component | null {
    return this.getComponentStore().component
  }

  ensureItemView(): Promise<Component> {
    return this.getComponentStore().ensureComponent()
  }
}
