/*
 * Puts a wizard into the frame of a modal window, under a title bar that can show the page's
 * headline; the dialog's label joins title and headline, so it changes from page to page.
 */
import { defineComponent } from 'vue'
import { ModalWindow } from '../modal/modal-window.tsx'
import { renderHeadlineHeader } from './headline-header.tsx'
import { headlineWindow } from './headline-window.ts'

/** A modal window for a wizard */
export const WizardWindow = defineComponent({
  name: 'WizardWindow',
  extends: ModalWindow,
  mixins: [headlineWindow],
  render() {
    return this.renderFrame({
      rootClass: 'v-wizard-window',
      header: renderHeadlineHeader(this, this.headerCls),
      bodyClass: ['v-window-body', this.bodyCls],
      body: () => this.$slots.default?.(),
      role: 'dialog',
      label: this.titleWithHeadline(this.currentTitle),
    })
  },
})
