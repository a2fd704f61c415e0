import { defineComponent } from 'vue'
import { Button } from '#kit/core/button/button.tsx'
import { getAppProperties } from '#kit/core/plugin.ts'
import { Spin } from '#kit/services/spin/spin.tsx'
import { SpinIcon } from '#kit/services/spin/spin-icon.tsx'
import { openToast, type ToastProps } from '#kit/services/toast/open-toast.ts'
import { specimen } from './specimen.tsx'

const toasts: Readonly<Record<string, ToastProps>> = {
  Toast: { text: 'Saved' },
  'With an action': { text: 'The file is in the bin.', interactive: true, actionBtnText: 'Undo' },
}

export const MessagesSection = defineComponent({
  name: 'MessagesSection',
  render() {
    const { app } = this.$.appContext
    const open = (toast: ToastProps) => openToast(app, document.body, toast, { offset: [0, 16] })
    return specimen('Toasts and spinners', [
      Object.entries(toasts).map(([name, toast]) => (
        <Button key={name} onClick={() => open(toast)}>
          {{ default: () => name }}
        </Button>
      )),
      <SpinIcon />,
      <Spin spinning tip={getAppProperties(this).$i18n?.('common', 'loading')} class="spin-box">
        {{ default: () => 'What is still loading stands under the mask.' }}
      </Spin>,
      <Spin type="large-dots" spinning />,
    ])
  },
})
