import { type ComponentPublicInstance, type Ref, watch } from 'vue'
import type { ComponentStore, TypeStores } from '../stores/type-stores.ts'
import type { ViewComponent, ViewComponentConfig } from './view-component.ts'

export interface MountOptions {
  /**
   * Renders the component once it is constructed. Otherwise it renders in its constructor, before a
   * subclass has its own fields.
   */
  readonly renderAfterConstruct?: boolean
}

export type ViewClass<Component, Config> = new (config: Config) => Component

export type ElementRef = Ref<HTMLElement | ComponentPublicInstance | null>

/** Makes the type's view component in an element of its item view, as soon as the element is there. */
export function mountViewComponent<
  Component extends ViewComponent,
  Config extends ViewComponentConfig,
>(
  elementRef: ElementRef,
  store: ComponentStore<Component> | TypeStores<Component>,
  View: ViewClass<Component, Config>,
  config: Config,
  { renderAfterConstruct = false }: MountOptions = {},
): void {
  const componentStore = 'useComponentStore' in store ? store.useComponentStore() : store

  const mount = (wrapper: HTMLElement): void => {
    const component = new View(renderAfterConstruct ? { ...config } : { ...config, wrapper })
    if (renderAfterConstruct) component.render(wrapper)
    componentStore.setView(component)
  }

  watch(
    () => elementOf(elementRef.value),
    (element, oldElement) => {
      // The component stays in the element that it was made in. Apps know the message.
      if (element && oldElement) throw new Error('unexpect oldValue')
      if (element) mount(element)
    },
    { immediate: true, flush: 'sync' },
  )
}

function elementOf(target: HTMLElement | ComponentPublicInstance | null): HTMLElement | null {
  return target && '$el' in target ? (target.$el as HTMLElement) : target
}
