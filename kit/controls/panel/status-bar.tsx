/*
 * Draws a status line whose icon, text and class all follow from innerState, so they can't
 * disagree. Texts given as props go before the translated ones. While show is false the bar is
 * hidden but stays in the document, and the transition around it fades it in and out.
 */
import { defineComponent, Transition, vShow, withDirectives } from 'vue'
import { Icon } from '#kit/core/icon/icon.tsx'
import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import { vIconStatusError, vIconStatusNormal } from '#kit/core/icon/icon-registry.ts'
import { iconify } from '#kit/core/icon/iconify.ts'
import { stringKey } from '#kit/core/text/string-key.ts'
import { tooltip } from '#kit/core/tooltip/tooltip.ts'
import { SpinIcon } from '#kit/services/spin/spin-icon.tsx'
import '#kit/core/theme.css'
import './status-bar.css'

// Runs when the module loads, so both names are known before renderIcon asks for them.
registerIcon('status-error', vIconStatusError)
registerIcon('status-normal', vIconStatusNormal)

type StatusState = 'loading' | 'success' | 'error'

/** The texts of the states; by default the kit's own. */
export const statusTextProps = { loadingText: String, successText: String, errorText: String }

const textKeys = {
  loading: 'loading',
  success: 'setting_applied',
  error: 'error_system',
} as const

/** One line that says whether a change is under way, done or failed. */
export const StatusBar = defineComponent({
  name: 'StatusBar',
  mixins: [stringKey, iconify],
  props: {
    state: { type: String, default: 'loading' },
    show: Boolean,
    ...statusTextProps,
  },
  computed: {
    // The prop takes any string; one that isn't known, such as "done", counts as loading.
    innerState(): StatusState {
      return this.state === 'success' || this.state === 'error' ? this.state : 'loading'
    },
    // For "error" this looks up errorText. An empty text given by the owner is kept, since ??
    // replaces only null and undefined.
    text(): string {
      const state = this.innerState
      return this[`${state}Text`] ?? this._i18n('common', textKeys[state])
    },
  },
  methods: {
    renderIcon() {
      if (this.innerState === 'loading') return <SpinIcon class="status-icon" />
      const name = this.innerState === 'success' ? 'status-normal' : 'status-error'
      return <Icon class="status-icon" name={name} type={this.iconType} />
    },
  },
  render() {
    const line = withDirectives(
      <div class="status-text">
        {this.renderIcon()}
        {this.text}
      </div>,
      [[tooltip, { content: this.text, overflowOnly: true }]],
    )
    // vShow has to be on the direct child of Transition for the fade to run.
    const bar = withDirectives(
      <div class={['v-status-bar', this.innerState]} role="status">
        {line}
      </div>,
      [[vShow, this.show]],
    )
    return <Transition name="v-status-bar-fade">{{ default: () => bar }}</Transition>
  },
})
