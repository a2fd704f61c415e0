/*
 * Gives an application window the look of a wizard: opening, closing and the dealings with the
 * host stay those of `AppWindow`, while the header and the label come from the headline helpers,
 * and maximizing and its buttons are off by default.
 */
import { defineComponent } from 'vue'
import { renderHeadlineHeader } from '../wizard/headline-header.tsx'
import { headlineWindow } from '../wizard/headline-window.ts'
import { AppWindow } from './app-window.tsx'

/** An application that is a wizard */
export const AppWizardWindow = defineComponent({
  name: 'AppWizardWindow',
  extends: AppWindow,
  mixins: [headlineWindow],
  props: {
    maximizable: { type: Boolean, default: false },
    showMinimize: { type: Boolean, default: false },
    showMaximize: { type: Boolean, default: false },
    layoutType: { type: String, default: 'wizard' },
  },
  render() {
    return this.renderFrame({
      rootClass: 'v-wizard-window',
      header: renderHeadlineHeader(this),
      bodyClass: 'v-window-body',
      body: () => this.$slots.default?.(),
      role: 'dialog',
      label: this.titleWithHeadline(this.currentTitle),
    })
  },
})
