import { defineComponent } from 'vue'
import '../theme.css'
import './button.css'

/** The line between two buttons. */
export const ButtonSplit = defineComponent({
  name: 'ButtonSplit',
  render: () => <div class="v-button-split" />,
})
