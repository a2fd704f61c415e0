/*
 * Draws the two pieces of password information: a meter for the strength and a list of rules with
 * ticks. Both are functional components that keep no state, so what they show follows from their
 * props alone.
 */
import type { FunctionalComponent, VNodeChild } from 'vue'
import { Icon } from '#kit/core/icon/icon.tsx'
import { type IconType, registerIcon } from '#kit/core/icon/icon-manager.ts'
import { vIconTick } from '#kit/core/icon/icon-registry.ts'
import type { PasswordRule } from './password-checks.ts'
import './password-info.css'

registerIcon('input-password-rule-tick', vIconTick)

interface StrengthProps {
  id: string
  /** "weak", "medium", "strong" or a level without a look */
  level: string
  text: string
}

export const PasswordStrengthMeter: FunctionalComponent<StrengthProps> = ({ id, level, text }) => (
  <div id={id} class={['v-textfield-strength', level, 'v-input-strength-wrapper']}>
    <div class="strength-text">{text}</div>
    <div class="strength-line">
      <div class="strength-cover" />
    </div>
  </div>
)
// Vue reads the props of a functional component from this list, not from the type. A name added to
// the interface but not here would end up among the attributes and never reach the function.
PasswordStrengthMeter.props = ['id', 'level', 'text']

interface RulesProps {
  rules: readonly PasswordRule[]
  /** by the rules' order */
  met: readonly boolean[]
  header: VNodeChild
  iconType: IconType
}

/**
 * `met` may be shorter than `rules`: with two rules and `[true]`, the second reads undefined and
 * stays unchecked.
 */
export const PasswordRuleList: FunctionalComponent<RulesProps> = ({
  rules,
  met,
  header,
  iconType,
}) => (
  <div class="v-input-password-rules">
    {header}
    <div class="rule-wrapper">
      {rules.map((rule, i) => (
        <div key={i} class={['rule-checked-item', { checked: met[i] }]}>
          <Icon name="input-password-rule-tick" type={iconType} useOrliId={false} />
          <div class="rule-text">{rule.text}</div>
        </div>
      ))}
    </div>
  </div>
)
PasswordRuleList.props = ['rules', 'met', 'header', 'iconType']
