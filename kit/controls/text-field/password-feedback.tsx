import { defineComponent, type VNodeChild } from 'vue'
import { iconify } from '#kit/core/icon/iconify.ts'
import { freshName, Portal } from '#kit/core/popup/portal.tsx'
import type { TooltipHost } from '#kit/core/tooltip/tooltip-host.ts'
import type { TooltipValue } from '#kit/core/tooltip/tooltip-options.ts'
import { isMobileUpTo, mobileBreakpointProp } from '#kit/services/breakpoint/mobile-breakpoint.ts'
import { checkedPassword } from './checked-password.ts'
import { HighlightBox } from './highlight-box.tsx'
import { PasswordRuleList, PasswordStrengthMeter } from './password-info.tsx'

/** px: the width of the password information, as password-info.css sets it, and its distance */
const tipRoom = 240 + 16

/**
 * What a field tells of a password while it is typed: how strong it is, and which rules it meets. It
 * stands beside the field, on small screens below it.
 */
export const passwordFeedback = defineComponent({
  mixins: [checkedPassword, iconify],
  props: {
    passwordPortalName: {
      type: String,
      default: () => `password-portal${freshName()}`,
    },
    /** At and below it, password information stands under the field instead of beside it; false for never. */
    mobileBreakpoint: mobileBreakpointProp,
  },
  data() {
    return {
      showPasswordInfoInMobile: false,
      /** Whether the password information finds room at one side of the field. */
      hasRoomBeside: true,
    }
  },
  computed: {
    isPassword(): boolean {
      return this.type === 'password'
    },
    hasPasswordInfo(): boolean {
      return this.isPassword && (this.passwordRules.length > 0 || Boolean(this.strengthChecker))
    },
    isMobile(): boolean {
      return isMobileUpTo(this.mobileBreakpoint, this)
    },
    passwordTip(): TooltipValue {
      if (!this.hasPasswordInfo || this.isMobile) return false
      return {
        usePortal: true,
        portalName: this.passwordPortalName,
        type: 'info',
        cls: 'password-info-tip',
        triggerAction: 'custom',
        hideWhenClickOutside: true,
        attachToElement: true,
        arrow: true,
        align: this.hasRoomBeside ? 'tl->tr' : 'tl->bl',
        offset: [0, 0],
      }
    },
  },
  methods: {
    showPasswordInfo(container: TooltipHost): void {
      if (!this.hasPasswordInfo) return
      const { left, right } = container.getBoundingClientRect()
      this.hasRoomBeside = Math.max(left, window.innerWidth - right) >= tipRoom
      // Only this call opens the tip: its trigger is "custom".
      container._ovc_tooltip_e_show_cb?.()
      this.showPasswordInfoInMobile = true
    },

    renderPasswordInfo(header: () => VNodeChild) {
      const { passwordRules, strengthChecker } = this
      return [
        strengthChecker && (
          <PasswordStrengthMeter
            id={`${this.id}-strength`}
            level={this.strength}
            text={this.strengthText || this._i18n('common', 'password_strength')}
          />
        ),
        passwordRules.length > 0 && (
          <PasswordRuleList
            rules={passwordRules}
            met={this.passwordRulesChecked}
            header={header()}
            iconType={this.iconType}
          />
        ),
      ]
    },
    renderTipHeader() {
      const mustText = this._i18n('common', 'password_must')
      return (
        this.$slots['password-rule-header']?.() ?? (
          <div class="rule-header">{`${mustText} ${this._i18n('common', 'colon')}`}</div>
        )
      )
    },
    /** The content of the field's tip */
    renderPasswordTip(): VNodeChild {
      if (!this.hasPasswordInfo || this.isMobile) return undefined
      return (
        <Portal to={this.passwordPortalName}>
          {{ default: () => this.renderPasswordInfo(this.renderTipHeader) }}
        </Portal>
      )
    },
    /** What stands below the field on small screens */
    renderPasswordBox(): VNodeChild {
      if (!this.hasPasswordInfo || !this.isMobile || !this.showPasswordInfoInMobile)
        return undefined
      const header = () => <div class="rule-header">{this._i18n('common', 'password_must')}</div>
      return (
        <HighlightBox class="password-rule-wrapper" color="grey" hideInnerCls>
          {{ default: () => this.renderPasswordInfo(header) }}
        </HighlightBox>
      )
    },
  },
})
