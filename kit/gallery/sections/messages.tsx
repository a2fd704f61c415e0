/*
 * Offers buttons that open toasts, and spinners beside them. A button is made from an entry of
 * toasts: the key is its label, and the value goes to open on a click.
 */
import { defineComponent } from 'vue'
import { vButton as Button, vSpin as Spin, vSpinIcon as SpinIcon, useToast } from '../../index.ts'
import { specimen } from './specimen.tsx'

const toasts = {
  Toast: { text: 'Saved' },
  'With an action': { text: 'The file is in the bin.', interactive: true, actionBtnText: 'Undo' },
}

export const MessagesSection = defineComponent({
  name: 'MessagesSection',
  render() {
    // The toast service is fetched at the click; where there is none, the optional call makes the
    // click do nothing.
    const open = (toast: object) => useToast()?.open(document.body, toast, { offset: [0, 16] })
    return specimen('Toasts and spinners', [
      Object.entries(toasts).map(([name, toast]) => (
        <Button key={name} onClick={() => open(toast)}>
          {{ default: () => name }}
        </Button>
      )),
      <SpinIcon />,
      <Spin spinning tip={this.$i18n?.('common', 'loading')} class="spin-box">
        {{ default: () => 'What is still loading stands under the mask.' }}
      </Spin>,
      <Spin type="large-dots" spinning />,
    ])
  },
})
