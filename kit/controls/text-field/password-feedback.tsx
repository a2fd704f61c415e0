import { debounce } from 'es-toolkit'
import { defineComponent, type PropType, type VNodeChild } from 'vue'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { iconify } from '#kit/core/icon/iconify.ts'
import { Portal, randomName } from '#kit/core/popup/portal.tsx'
import { stringKey } from '#kit/core/text/string-key.ts'
import type { TooltipHost } from '#kit/core/tooltip/tooltip-host.ts'
import type { TooltipValue } from '#kit/core/tooltip/tooltip-options.ts'
import { isMobileUpTo, mobileBreakpointProp } from '#kit/services/breakpoint/breakpoint-manager.ts'
import { HighlightBox } from './highlight-box.tsx'
import { checkPasswordRules, type PasswordRule, type StrengthChecker } from './password-checks.ts'
import { PasswordRuleList, PasswordStrengthMeter } from './password-info.tsx'

/** ms after its last change until the strength of a password is judged */
const strengthCheckWait = 250

/** px: the width of the password information, as password-info.css sets it, and its distance */
const tipRoom = 240 + 16

/** The field as this mixin sees it */
interface PasswordField {
  readonly id: string
  readonly type: string
  readonly currentValue: string | number
}

const fieldOf = (field: unknown) => field as PasswordField

/**
 * What a field tells of a password while it is typed: how strong it is, and which rules it meets. It
 * stands beside the field, on small screens below it.
 */
export const passwordFeedback = defineComponent({
  mixins: [iconify, stringKey],
  props: {
    /** True shows the meter without a level. */
    strengthChecker: {
      type: [Function, Boolean] as PropType<StrengthChecker | boolean>,
      default: false,
    },
    passwordRules: { type: Array as PropType<readonly PasswordRule[]>, default: () => [] },
    passwordPortalName: {
      type: String,
      default: () => `password-portal${randomName()}`,
    },
    /** At and below it, password information stands under the field instead of beside it; false for never. */
    mobileBreakpoint: mobileBreakpointProp,
  },
  emits: eventNames('strength-check'),
  data() {
    return {
      strength: '',
      strengthText: this._i18n('common', 'password_strength'),
      newestStrengthCheck: 0,
      /** Whether the password meets each of the rules */
      passwordRulesChecked: [] as boolean[],
      newestRuleCheck: 0,
      showPasswordInfoInMobile: false,
      /** Whether the password information finds room at one side of the field. */
      hasRoomBeside: true,
      scheduleStrengthCheck: undefined as (() => void) | undefined,
      cancelStrengthCheck: undefined as (() => void) | undefined,
    }
  },
  computed: {
    isPassword(): boolean {
      return fieldOf(this).type === 'password'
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
  watch: {
    currentValue: 'checkPassword',
    strengthChecker: {
      immediate: true,
      handler(_checker: unknown, old: unknown) {
        // Written into the owner's template, the checker is another function each time that is rendered,
        // and so at every key.
        if (old) this.scheduleStrengthCheck?.()
        else void this.checkStrength()
      },
    },
    passwordRules: { immediate: true, handler: 'checkPasswordRules' },
  },
  created() {
    const check = debounce(() => void this.checkStrength(), strengthCheckWait)
    this.scheduleStrengthCheck = check
    this.cancelStrengthCheck = check.cancel
  },
  beforeUnmount() {
    this.cancelStrengthCheck?.()
  },
  methods: {
    checkPassword(): void {
      void this.checkPasswordRules()
      this.scheduleStrengthCheck?.()
    },
    /** Without a checker, or when it fails, the display stays as it is. */
    async checkStrength(): Promise<void> {
      if (typeof this.strengthChecker !== 'function') return
      const check = ++this.newestStrengthCheck
      try {
        const { strength, strengthText } = await this.strengthChecker(fieldOf(this).currentValue)
        if (check !== this.newestStrengthCheck) return
        this.strength = strength
        this.strengthText = strengthText
        $emit(this, 'strength-check', { strength, strengthText })
      } catch {
        // The checker may ask a server that doesn't answer. It is asked again at the next key.
      }
    },
    async checkPasswordRules(): Promise<void> {
      const { passwordRules, passwordRulesChecked } = this
      if (passwordRules.length === 0) return
      const check = ++this.newestRuleCheck
      const { currentValue } = fieldOf(this)
      const met = await checkPasswordRules(passwordRules, currentValue, passwordRulesChecked)
      if (check === this.newestRuleCheck) this.passwordRulesChecked = met
    },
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
            id={`${fieldOf(this).id}-strength`}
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
