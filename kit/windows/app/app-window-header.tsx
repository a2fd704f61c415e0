/*
 * Draws the title bar of an application window by wrapping the plain `WindowHeader`. It hands the
 * header's own props through and sends the header's events on from itself. When the application
 * stands alone on the page, a button with the name of the user joins the subtitle, help moves from
 * the header into the menu of that button, and the right click for the task bar's menu is no
 * longer passed on.
 */
import { defineComponent } from 'vue'
import { Button } from '#kit/core/button/button.tsx'
import { partId } from '#kit/core/directives/orli-id.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { Menu } from '#kit/core/menu/menu.tsx'
import { MenuItem } from '#kit/core/menu/menu-item.tsx'
import { stringKey } from '#kit/core/text/string-key.ts'
import { getHostSetting, getORLI } from '#kit/services/host/host-desktop.ts'
import { WindowHeader } from '../frame/window-header.tsx'

/** The title bar of an application, which has a menu for the person where it is alone on the page */
export const AppWindowHeader = defineComponent({
  name: 'AppWindowHeader',
  extends: WindowHeader,
  mixins: [stringKey],
  props: { isStandalone: Boolean },
  emits: eventNames('taskbar-menu'),
  methods: {
    logOut(): void {
      const host = getORLI()?.KDX
      host?.StatusNotifier?.fireEvent?.('logout')
      // This has to come before the logout action: when that leaves the page, the host's basic
      // handler is in force, or none where the host has no such handler.
      window.onbeforeunload = host?.onBasicBeforeUnload ?? null
      try {
        host?.Utils?.Logout?.action?.()
      } catch (error) {
        // The host leaves the page by this, so there is nobody to show its errors to.
        reportError(error)
      }
    },
    renderUserMenu() {
      const { showHelp } = this
      const entry = (key: string, id: string, act: () => void) => (
        <MenuItem
          title={this._i18n('common', key)}
          orliId={partId(this, `user-menu-${id}`)}
          onClick={act}
        />
      )
      const menu = () => (
        <Menu width="auto" orliId={partId(this, 'user-menu')}>
          {{
            // An entry whose condition is false stays in the list as `false`, which Vue renders as
            // nothing.
            default: () => [
              showHelp && getHostSetting('rewrite_mode') && entry('logout', 'logout', this.logOut),
              showHelp && entry('alt_help', 'help', () => $emit(this, 'help')),
            ],
          }}
        </Menu>
      )
      // Without help the button only tells who is signed in.
      const user = String(getHostSetting('user') ?? '')
      return (
        <Button
          class="user-menu-btn"
          type="styleless-dropdown"
          alignment="tr->br"
          orliId={partId(this, 'user-menu-btn')}
        >
          {{ default: () => user, ...(showHelp && { dropdown: menu }) }}
        </Button>
      )
    },
  },
  render() {
    const { isStandalone } = this
    // Only the text "true" hides the header; a boolean `true` would not.
    if (isStandalone && getHostSetting('remove_banner') === 'true') return undefined
    // This component extends `WindowHeader`, so it has each of these props itself. Reading the
    // names from there passes on a prop that is added later, too. `showHelp` follows the spread
    // because it has to override the copied value.
    const names = Object.keys(WindowHeader.props ?? {})
    const header = {
      ...Object.fromEntries(names.map(name => [name, Reflect.get(this, name)])),
      showHelp: this.showHelp && !isStandalone,
      class: { standalone: isStandalone, mobile: this.inMobile },
      onContextmenu: (event: MouseEvent) => {
        if (!isStandalone) $emit(this, 'taskbar-menu', event)
      },
      onHelp: () => $emit(this, 'help'),
      onMinimize: () => $emit(this, 'minimize'),
      onMaximize: () => $emit(this, 'maximize'),
      onRestore: () => $emit(this, 'restore'),
      onClose: () => $emit(this, 'close'),
      onClickHamburgerIcon: () => $emit(this, 'click-hamburger-icon'),
    }
    const subTitle = () => [this.$slots['sub-title']?.(), isStandalone && this.renderUserMenu()]
    return <WindowHeader {...header}>{{ 'sub-title': subTitle }}</WindowHeader>
  },
})
