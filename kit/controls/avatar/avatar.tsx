import { defineComponent, type PropType } from 'vue'
import { Button } from '#kit/core/button/button.tsx'
import { partId } from '#kit/core/directives/orli-id.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { initName } from '#kit/core/text/initials.ts'
import './avatar.css'

/** Background and text; the length of a name picks the pair, so that a person keeps theirs. */
const colorPairs = [
  ['#FFC3BD', '#CF272D'],
  ['#FF968F', '#FFFFFF'],
  ['#FFC987', '#CF5600'],
  ['#FFAB52', '#FFFFFF'],
  ['#FFEE99', '#D1970F'],
  ['#FFD447', '#A67003'],
  ['#A5FADE', '#18AD90'],
  ['#26D4AC', '#FFFFFF'],
  ['#18AD90', '#FFFFFF'],
  ['#65DFF7', '#0890C2'],
  ['#8CCBFF', '#FFFFFF'],
  ['#2789F2', '#FFFFFF'],
  ['#003B99', '#FFFFFF'],
  ['#00304D', '#FFFFFF'],
  ['#A5B5FA', '#252AB8'],
  ['#252AB8', '#FFFFFF'],
  ['#91F0FF', '#0067E6'],
  ['#4E65E6', '#FFFFFF'],
] as const

/** A person's initials, which may open a menu. */
export const Avatar = defineComponent({
  name: 'Avatar',
  props: {
    /** By default a sample */
    username: { type: String, default: 'Jamie Doe' },
    size: { type: String as PropType<'small' | 'normal' | 'large'>, default: 'normal' },
    /** A badge that says that there are other accounts */
    showAccountSwitcher: Boolean,
    disabled: Boolean,
  },
  render() {
    const { username, size, disabled, $slots } = this
    const [background, color] = colorPairs[username.length % colorPairs.length] ?? colorPairs[0]
    const content = () => [
      // Apps know this text with a blank at its end.
      `${initName(username)} `,
      this.showAccountSwitcher && (
        <span class="rounded-icon">
          <Icon name="avatar-user" sprite size={[12, 12]} />
        </span>
      ),
    ]
    return (
      <Button
        type="styleless"
        class={['v-avatar', `v-avatar--${size}`]}
        style={{ '--bkg-color': background, '--front-color': color }}
        alignment="tr->br"
        activeFormItem={false}
        disabled={disabled}
        orliId={partId(this, 'button')}
        aria-label={username}
      >
        {{ default: content, ...($slots.dropdown && { dropdown: $slots.dropdown }) }}
      </Button>
    )
  },
})
