/*
 * Draws one action of a menu as a button, with the slot as its text and, where `hasMore` is set,
 * an icon after it. It keeps no state and passes the native click event on to its owner.
 */
import { defineComponent } from 'vue'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import { vIconEditMenuMore } from '#kit/core/icon/icon-registry.ts'

// Runs once, as the module loads, so the name is known before the first button draws its icon.
registerIcon('edit-menu-more', vIconEditMenuMore)

export const EditMenuItem = defineComponent({
  name: 'EditMenuItem',
  props: { hasMore: Boolean },
  emits: eventNames('click'),
  render() {
    const { hasMore } = this
    return (
      <button
        type="button"
        class={['v-edit-menu-item', { 'has-more': hasMore }]}
        // The focus, and with it the selected text, stays where it is.
        onMousedown={event => event.preventDefault()}
        onClick={event => $emit(this, 'click', event)}
      >
        <span class="edit-menu-text">{this.$slots.default?.()}</span>
        {hasMore && (
          <span class="more-btn-wrapper">
            <Icon name="edit-menu-more" size="thin-rect" svgIconSet="set02" />
          </span>
        )}
      </button>
    )
  },
})
