/*
 * Shows its slot as a row of buttons, or, when the breakpoint manager reports a mobile screen, a
 * single button whose menu repeats them. Buttons inside find the group by injection and register
 * themselves on mounting; that list feeds both the menu entries and the names handed to the slot
 * "mobile". The row is hidden and not removed, since unmounted buttons would unregister and leave
 * the menu empty.
 */
import { defineComponent, type VNode, vShow, withDirectives } from 'vue'
import { getAppProperties } from '../app-properties.ts'
import { Icon } from '../icon/icon.tsx'
import { registerIcon } from '../icon/icon-manager.ts'
import { vIconMore } from '../icon/icon-registry.ts'
import { iconify } from '../icon/iconify.ts'
import { Menu } from '../menu/menu.tsx'
import { MenuItem } from '../menu/menu-item.tsx'
import { provide } from '../provide.ts'
import { getUid } from '../render/instance.ts'
import { stringKey } from '../text/string-key.ts'
import { Button } from './button.tsx'
import { Space } from './space.tsx'

registerIcon('buttons-group-more', vIconMore)

type GroupedButton = InstanceType<typeof Button>

/** A row of buttons; on narrow screens one button, with a menu of them all. */
export const BreakpointButtonsGroup = defineComponent({
  name: 'BreakpointButtonsGroup',
  mixins: [iconify, stringKey, provide('breakpoint-buttons-group')],
  props: {
    dense: Boolean,
    menuAlign: { type: String, default: 'tr->br' },
  },
  data: () => ({
    /** In the order in which they were mounted, also in the menu: one that comes later stands last there. */
    buttons: [] as GroupedButton[],
  }),
  computed: {
    spacing(): 'dense' | 'regular' {
      return this.dense ? 'dense' : 'regular'
    },
    names(): string[] {
      return this.buttons.map(button => button.name)
    },
  },
  methods: {
    register(button: GroupedButton): void {
      this.buttons.push(button)
    },
    unregister(button: GroupedButton): void {
      // A button that never registered changes nothing here, which matters because Button calls
      // this on unmounting whatever its useBreakpoint says.
      this.buttons = this.buttons.filter(other => getUid(other) !== getUid(button))
    },
    renderMoreButton(): VNode {
      // A click on an entry runs the button's own handleClick, so the disabled check and the
      // events are the same as for a click in the row.
      const entries = () =>
        this.buttons.map(button => (
          <MenuItem
            key={getUid(button)}
            title={button.name}
            disabled={button.disabled}
            onClick={button.handleClick}
          />
        ))
      // It stands inside the group as well, so without useBreakpoint={false} it would register
      // itself and appear in its own menu.
      return (
        <Button
          type="styleless"
          class="breakpoint-buttons-group-more-button"
          display="icon"
          aria-label={this._i18n('common', 'more')}
          useBreakpoint={false}
          alignment={{ pos: this.menuAlign, offset: [0, 1] }}
        >
          {{
            icon: () => (
              <Icon
                name="buttons-group-more"
                type={this.iconType}
                svgIconSet="set13"
                size={[24, 24]}
              />
            ),
            dropdown: () => <Menu>{{ default: entries }}</Menu>,
          }}
        </Button>
      )
    },
  },
  render() {
    // In an app without a breakpoint manager this is false, and the row is shown.
    const isMobile = getAppProperties(this).$breakpointManager?.mobile ?? false
    // Hidden buttons stay, and with them the entries of the menu.
    const row = withDirectives(
      <Space justifyContent="start" spacing={this.spacing}>
        {{ default: () => this.$slots.default?.() }}
      </Space>,
      [[vShow, !isMobile]],
    )
    // The slot "mobile" replaces the menu button; the fallback is used when the slot is absent or
    // returns null or undefined.
    return (
      <div class={['breakpoint-buttons-group', { dense: this.dense }]}>
        {isMobile && (this.$slots.mobile?.({ names: this.names }) ?? this.renderMoreButton())}
        {row}
      </div>
    )
  },
})
