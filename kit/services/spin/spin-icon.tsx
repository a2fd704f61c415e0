import { defineComponent } from 'vue'
import './spin-icon.css'

/** The kit's small sign that something is loading. */
export const SpinIcon = defineComponent({
  name: 'SpinIcon',
  render: () => (
    <div class="v-spin-icon">
      <i>
        <i />
      </i>
    </div>
  ),
})
