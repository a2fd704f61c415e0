/*
 * Shows a cancel and a confirm button and passes a press on as the event of the same name. Both
 * buttons come from one method, which looks up their id ending and colour by event. What a press
 * leads to is left to the owner.
 */
import { defineComponent, withDirectives } from 'vue'
import { Button } from '#kit/core/button/button.tsx'
import { orliId, partId } from '#kit/core/directives/orli-id.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { stringKey } from '#kit/core/text/string-key.ts'

/** By event: the end of the button's automation id, and the colour of the button */
const looks = {
  cancel: { idEnd: 'cancel', suffix: 'cancel' },
  confirm: { idEnd: 'apply', suffix: 'main' },
} as const

export const TabFooter = defineComponent({
  name: 'TabFooter',
  mixins: [stringKey],
  props: { confirmText: String, cancelText: String },
  emits: eventNames('cancel', 'confirm'),
  methods: {
    renderButton(event: keyof typeof looks, text: string) {
      const { idEnd, suffix } = looks[event]
      // Calls `$emit` with the event name alone, so the owner's listener gets no click event.
      const press = () => $emit(this, event)
      return (
        <Button type="footbar" suffix={suffix} orliId={partId(this, idEnd)} onClick={press}>
          {{ default: () => text }}
        </Button>
      )
    },
  },
  render() {
    // The defaults stand in only for undefined: an empty text that the owner passes stays empty.
    const {
      cancelText = this._i18n('common', 'cancel'),
      confirmText = this._i18n('common', 'save'),
    } = this
    return withDirectives(
      <div class="default pull-right button-region">
        {this.renderButton('cancel', cancelText)}
        {this.renderButton('confirm', confirmText)}
      </div>,
      [[orliId]],
    )
  },
})
