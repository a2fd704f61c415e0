/*
 * Has the page store work out its page from the mounted component again after a scroll to another
 * height or a change of zoom, as both can bring another page into view.
 */
import { watch } from 'vue'
import type { TypeStores } from '../stores/type-stores.ts'
import {
  type ElementRef,
  type MountOptions,
  mountViewComponent,
  type ViewClass,
} from './mount-view-component.ts'
import type { PageComponent, PageComponentConfig } from './page-component.ts'

/** Mounts a page component, and keeps the page store at the page in view. */
export function usePageComponent<
  Component extends PageComponent,
  Config extends PageComponentConfig,
>(
  elementRef: ElementRef,
  stores: TypeStores<Component>,
  View: ViewClass<Component, Config>,
  config: Config,
  options?: MountOptions,
): void {
  // Does nothing while the store holds no component.
  const refreshPage = (): void => {
    const { component } = stores.useComponentStore()
    if (component) stores.usePageStore().refreshByComponent(component)
  }
  watch(() => config.scrollable.scrollTop, refreshPage)
  // The order of the spreads matters: an `onZoomUpdate` in the config is replaced by the refresh,
  // while the caller's options win over `renderAfterConstruct`.
  mountViewComponent(
    elementRef,
    stores,
    View,
    { ...config, onZoomUpdate: refreshPage },
    { renderAfterConstruct: true, ...options },
  )
}
