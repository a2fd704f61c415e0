/*
 * Draws a page through `modulePage` and, once mounted, listens to the modal window that is
 * injected from above.
 */
import { defineComponent } from 'vue'
import { inject, type Provided } from '#kit/core/provide.ts'
import { modulePage, type PagesWindow } from '../pages/module-page.tsx'

export { ModalListModuleProps } from '../pages/module-page.tsx'

/** A page of a modal window */
export const ModalListModule = defineComponent({
  name: 'ModalListModule',
  mixins: [modulePage, inject<'modal-window', Provided<PagesWindow>>('modal-window')],
  mounted() {
    // Without such a window around the page, `listenTo` gets undefined.
    this.listenTo(this['modal-window']?.instance)
  },
  render() {
    return this.renderPage('modal-list-module')
  },
})
