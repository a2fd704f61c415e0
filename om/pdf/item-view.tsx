/*
 * Shows a PDF within a scrolling wrapper. Once the elements are mounted, `mountPdfContent` gets
 * the container and the wrapper's scrollable part; wheel events, highlights and match counts then
 * go through the component in the PDF component store. The password question is rendered in that
 * same container.
 */
import { defineComponent, onMounted, shallowRef, watch } from 'vue'
import {
  ScrollWrapper,
  type ScrollWrapperInstance,
} from '#om/framework/components/scroll-wrapper.tsx'
import { useHighlightRedraw } from '#om/framework/components/use-highlight-redraw.ts'
import { usePasswordQuestion } from '#om/framework/password/use-password-question.tsx'
import { PanelClass } from '#om/shell/panel-class.ts'
import { ItemType } from '#om/shell/types/item-type.ts'
import { mountPdfContent } from './pages/mount-pdf-content.ts'
import { usePdfSearchStore } from './search/search-store.ts'
import { pdfStores, usePdfPasswordStore } from './stores.ts'

/** The pages of the document, or the question for its password. */
export const ItemView = defineComponent({
  name: 'ItemView',
  setup(_props, { expose }) {
    const componentStore = pdfStores.useComponentStore()
    const search = usePdfSearchStore()
    const wrapper = shallowRef<ScrollWrapperInstance | null>(null)
    const container = shallowRef<HTMLElement | null>(null)
    const renderPasswordQuestion = usePasswordQuestion(usePdfPasswordStore())

    // `immediate` covers a component that is in the store before setup runs.
    watch(
      () => componentStore.component,
      (component, _old, onCleanup) => {
        // What `on` returns is run when the component changes or the view goes, so that a former
        // one no longer sets the count.
        if (component) onCleanup(component.on('searchMatches', search.updateMatchesCount))
      },
      { immediate: true },
    )
    // Both refs are null until the elements are mounted.
    onMounted(() => mountPdfContent(container, wrapper.value!.scrollable))

    const { redrawHighlights } = useHighlightRedraw(ItemType.PDF, () => componentStore.component)
    expose({
      redrawHighlights,
      // Reads the store at each event, so a wheel event without a component does nothing.
      handleWheel: (event: WheelEvent) => componentStore.component?.handleWheel(event),
    })

    const renderContainer = () => (
      <div ref={container} class={PanelClass.PDF_VIEW}>
        {renderPasswordQuestion()}
      </div>
    )
    return () => <ScrollWrapper ref={wrapper}>{{ default: renderContainer }}</ScrollWrapper>
  },
})
