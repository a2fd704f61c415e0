import { defineComponent, type PropType } from 'vue'
import { Button } from '#kit/core/button/button.tsx'
import type { ButtonType } from '#kit/core/button/button-types.ts'
import { partId } from '#kit/core/directives/orli-id.ts'
import './app-bar.css'

/** A part of the application, in its bar */
export const NavbarItem = defineComponent({
  name: 'NavbarItem',
  props: {
    buttonType: { type: String as PropType<ButtonType>, default: '' },
    name: { type: String, default: 'Item' },
    active: Boolean,
  },
  render() {
    const { dropdown } = this.$slots
    // Apps know the caption with the blank at its end.
    const caption = `${this.name} `
    return (
      <Button
        class={['v-navbar-item', { active: this.active }]}
        type={this.buttonType}
        aria-current={this.active ? 'page' : undefined}
        orliId={partId(this, 'navbar-button')}
      >
        {{ default: () => caption, ...(dropdown && { dropdown }) }}
      </Button>
    )
  },
})
