/*
 * Draws a spinner while the view store is loading or blank; otherwise the condition is false and
 * Vue leaves nothing visible in its place.
 */
import { defineComponent } from 'vue'
import { useViewStore } from '../stores/view.ts'
import { OMSpinner } from './spinner.tsx'
import './loading-panel.css'

export const OMLoadingPanel = defineComponent({
  name: 'OMLoadingPanel',
  setup() {
    const view = useViewStore()
    return () =>
      (view.loading || view.isBlank) && (
        <div class="loading">
          <div class="spinner-wrapper">
            <OMSpinner />
          </div>
        </div>
      )
  },
})
