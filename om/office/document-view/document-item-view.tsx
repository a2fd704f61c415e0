/*
 * Makes the Vue component in which an engine's pages appear, for whichever item type the settings
 * describe. While setup runs it only gathers refs and stores; the page component is hooked up on
 * mounting, when the scroll wrapper and the container exist. From then on the component store
 * connects the parts: page refreshes, highlight redraws and wheel events from outside look up the
 * current component there when they need it.
 */
import { defineComponent, onMounted, shallowRef } from 'vue'
import type { ViewClass } from '#om/framework/components/mount-view-component.ts'
import type { PageComponentConfig } from '#om/framework/components/page-component.ts'
import {
  ScrollWrapper,
  type ScrollWrapperInstance,
} from '#om/framework/components/scroll-wrapper.tsx'
import { useHighlightRedraw } from '#om/framework/components/use-highlight-redraw.ts'
import { usePageComponent } from '#om/framework/components/use-page-component.ts'
import type { PasswordDialogStore } from '#om/framework/password/password-store.ts'
import { usePasswordQuestion } from '#om/framework/password/use-password-question.tsx'
import type { TypeStores } from '#om/framework/stores/type-stores.ts'
import type { ItemType } from '#om/shell/types/item-type.ts'
import type { DocEnginePageComponent } from './doc-engine-page-component.ts'

interface DocumentViewSettings<Component extends DocEnginePageComponent> {
  readonly type: ItemType
  readonly stores: TypeStores<Component>
  readonly usePasswordStore: () => PasswordDialogStore
  readonly View: ViewClass<Component, PageComponentConfig>
  /** the class of the element that holds the pages */
  readonly containerClass: string
}

/** The item view of a type that an engine shows: its pages, or the question for its password. */
export function createDocumentItemView<Component extends DocEnginePageComponent>({
  type,
  stores,
  usePasswordStore,
  View,
  containerClass,
}: DocumentViewSettings<Component>) {
  return defineComponent({
    name: 'ItemView',
    setup(_props, { expose }) {
      const componentStore = stores.useComponentStore()
      const wrapper = shallowRef<ScrollWrapperInstance | null>(null)
      const container = shallowRef<HTMLElement | null>(null)
      const renderPasswordQuestion = usePasswordQuestion(usePasswordStore())

      const refreshPage = (): void => {
        // Looked up at each render, as the store may hold no component yet, and then there is
        // nothing to refresh.
        const { component } = componentStore
        if (component) stores.usePageStore().refreshByComponent(component)
      }
      onMounted(() => {
        // The `!` holds only from mounting on: Vue fills the ref then, and it is still null while
        // setup runs.
        const { scrollable } = wrapper.value!
        usePageComponent(container, stores, View, { scrollable, onPageRender: refreshPage })
      })

      const { redrawHighlights } = useHighlightRedraw(type, () => componentStore.component)
      expose({
        redrawHighlights,
        handleWheel: (event: WheelEvent) => componentStore.component?.handleWheel(event),
      })

      // The question is rendered in the element that the pages go into, so it needs no container
      // of its own.
      const renderContainer = () => (
        <div ref={container} class={containerClass}>
          {renderPasswordQuestion()}
        </div>
      )
      return () => <ScrollWrapper ref={wrapper}>{{ default: renderContainer }}</ScrollWrapper>
    },
  })
}
