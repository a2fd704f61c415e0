import { defineComponent } from 'vue'
import { Avatar } from '#kit/controls/avatar/avatar.tsx'
import { Button } from '#kit/core/button/button.tsx'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { Menu } from '#kit/core/menu/menu.tsx'
import { stringKey } from '#kit/core/text/string-key.ts'
import './app-bar.css'

/** px */
const menuWidth = 300
/** The caption of the button in languages that have no text for it */
const manageAccount = 'Manage Account'

/** Who is signed in */
export const AppProfileMenu = defineComponent({
  name: 'AppProfileMenu',
  mixins: [stringKey],
  props: {
    username: { type: String, default: '' },
    /** The default is only a sample: apps give the address of the person. */
    email: { type: String, default: 'name@example.com' },
  },
  emits: eventNames('click-manage-profile'),
  render() {
    const { username, email, $slots } = this
    const profile = () => [
      <div class="profile-menu-item">
        <Avatar
          username={username}
          size="large"
          disabled
          class="app-profile-menu__avatar"
          // An attribute for the element of the avatar, which has no such prop: spread, as the types know props alone.
          {...{ tabindex: -1 }}
        />
        <div class="app-profile-menu__info-wrapper">
          <div class="app-profile-menu__name">{username}</div>
          <div class="app-profile-menu__email">{email}</div>
        </div>
        <div class="app-profile-menu__actions">
          <Button onClick={() => $emit(this, 'click-manage-profile')}>
            {{ default: () => this._i18n('common', 'orlith_account_settings') || manageAccount }}
          </Button>
        </div>
      </div>,
      $slots['profile-menu-items']?.(),
    ]
    return (
      <Menu width={menuWidth} class="app-profile-menu">
        {{ default: profile }}
      </Menu>
    )
  },
})
