/*
 * Draws the loading ring as an SVG that screen readers skip; radius 14 plus half the stroke of 4
 * just fits the 32 wide box.
 */
import { defineComponent } from 'vue'
import './spinner.css'

export const OMSpinner = defineComponent({
  name: 'OMSpinner',
  setup: () => () => (
    <div class="spinner-content">
      <svg class="spinner-svg" viewBox="0 0 32 32" aria-hidden="true">
        <circle
          class="spinner-circle"
          cx="16"
          cy="16"
          r="14"
          fill="none"
          stroke-width="4"
          stroke-linecap="round"
        />
      </svg>
    </div>
  ),
})
