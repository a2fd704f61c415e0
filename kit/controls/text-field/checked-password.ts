import { debounce } from 'es-toolkit'
import { defineComponent, type PropType } from 'vue'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { expects } from '#kit/core/mixin.ts'
import { stringKey } from '#kit/core/text/string-key.ts'
import { checkPasswordRules, type PasswordRule, type StrengthChecker } from './password-checks.ts'

/** ms after its last change until the strength of a password is judged */
const strengthCheckWait = 250

/** The field as mixins for passwords see it */
interface PasswordField {
  readonly id: string
  readonly type: string
  readonly currentValue: string | number
}

/** How strong the password in a field is, and which rules it meets. Both are asked of the owner, who may take a while. */
export const checkedPassword = defineComponent({
  mixins: [stringKey, expects<PasswordField>()],
  props: {
    /** True shows the meter without a level. */
    strengthChecker: {
      type: [Function, Boolean] as PropType<StrengthChecker | boolean>,
      default: false,
    },
    passwordRules: { type: Array as PropType<readonly PasswordRule[]>, default: () => [] },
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
      scheduleStrengthCheck: undefined as (() => void) | undefined,
      cancelStrengthCheck: undefined as (() => void) | undefined,
    }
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
        const { strength, strengthText } = await this.strengthChecker(this.currentValue)
        if (check !== this.newestStrengthCheck) return
        this.strength = strength
        this.strengthText = strengthText
        $emit(this, 'strength-check', { strength, strengthText })
      } catch {
        // The checker may ask a server that doesn't answer. It is asked again at the next key.
      }
    },
    async checkPasswordRules(): Promise<void> {
      const { passwordRules, passwordRulesChecked, currentValue } = this
      if (passwordRules.length === 0) return
      const check = ++this.newestRuleCheck
      const met = await checkPasswordRules(passwordRules, currentValue, passwordRulesChecked)
      if (check === this.newestRuleCheck) this.passwordRulesChecked = met
    },
  },
})
