/*
 * Shows the colour panel in a modal window and turns either of its answers into an event and a
 * closing of the window. The owner can follow the event or the payload that the window closes
 * with, as both carry the same outcome.
 */
import { defineComponent } from 'vue'
import { partId } from '#kit/core/directives/orli-id.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { stringKey } from '#kit/core/text/string-key.ts'
import { ModalWindow } from '#kit/windows/modal/modal-window.tsx'
import { ColorCustomPanel } from './color-custom-panel.tsx'

/** Asks for a colour, with which it closes. Apps know its event as "cancelled", that of the panel as "canceled". */
export const ColorCustomWindow = defineComponent({
  name: 'ColorCustomWindow',
  mixins: [stringKey],
  emits: eventNames('color-selected', 'color-select-cancelled'),
  methods: {
    close(payload: Readonly<Record<string, unknown>>): void {
      void (this.$refs.window as InstanceType<typeof ModalWindow>).close({ payload })
    },
    // The panel sends an opacity as well, which isn't passed on. The event goes out before the
    // window is told to close.
    select(color: string): void {
      $emit(this, 'color-selected', color)
      this.close({ action: 'color-selected', color })
    },
    cancel(): void {
      $emit(this, 'color-select-cancelled')
      this.close({ action: 'color-select-cancelled' })
    },
  },
  render() {
    const window = {
      title: this._i18n('personal_settings', 'customize_color'),
      width: 458,
      height: 370,
      showClose: false,
      orliId: partId(this),
    }
    // Without `initial` and `hasAlpha` the panel starts from white and offers no opacity.
    const panel = () => (
      <ColorCustomPanel
        orliId={partId(this, 'panel')}
        onColorselected={this.select}
        onColorselectcanceled={this.cancel}
      />
    )
    return (
      <ModalWindow ref="window" {...window}>
        {{ default: panel }}
      </ModalWindow>
    )
  },
})
