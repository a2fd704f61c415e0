/*
 * Draws the buttons under a wizard's page and turns presses into calls on the wizard it is
 * injected with. It keeps no state: the current step comes in as a prop, its type and keys decide
 * which buttons show, and `renderButton` lays the app's overrides over these usual values. A press
 * goes through `act` to the wizard, which changes the step and hands the new one back down, so the
 * footer draws itself again.
 */
import { defineComponent, type PropType, type VNode } from 'vue'
import { StatusBar } from '#kit/controls/panel/status-bar.tsx'
import { Button } from '#kit/core/button/button.tsx'
import { partId } from '#kit/core/directives/orli-id.ts'
import { inject, type Provided } from '#kit/core/provide.ts'
import { stringKey } from '#kit/core/text/string-key.ts'
import type { WizardStep } from './wizard-step.tsx'

type Step = InstanceType<typeof WizardStep>
type Behavior = 'back' | 'next' | 'leftButton'

/** A value, or a function that gives it for the current step */
type PerStep<Value> = Value | ((step: Step | null) => Value)

/**
 * A field that is left out, or a function that gives null or undefined, keeps the usual value.
 */
interface ButtonOverride {
  readonly show?: PerStep<boolean>
  readonly disabled?: PerStep<boolean>
  readonly text?: PerStep<string>
  /**
   * Spread over the usual properties, so it can replace the suffix, for one. `disabled` in here
   * has no effect, because the field above is applied after it.
   */
  readonly button?: PerStep<object>
  /** What a press does, in place of what the button is there for. The start button always goes on. */
  readonly behavior?: Behavior
}

export type ButtonOverrides = {
  readonly [name in 'start' | 'back' | 'next' | 'leftButton']?: ButtonOverride
}

/** What the footer asks of its wizard */
interface FooterWizard {
  toNextStep(): void
  toPreviousStep(): void
  finish(): void
  onClickLeftButton(event?: Event): void
}

/** What a wizard passes on to its footer */
export const wizardFooterProps = {
  nextStepDisabled: Boolean,
  previousStepDisabled: Boolean,
  /** Changes single buttons. */
  customButtonsGroup: { type: Object as PropType<ButtonOverrides>, default: () => ({}) },
  showStatusBar: Boolean,
  statusBarState: { type: String, default: 'loading' },
  statusBarLoadingText: String,
  statusBarSuccessText: String,
  statusBarErrorText: String,
  showLeftButton: Boolean,
  leftButtonText: String,
  leftButtonType: { type: String as PropType<'footbar'>, default: 'footbar' },
  leftButtonSuffix: { type: String, default: 'cancel' },
  leftButtonCls: { type: String, default: '' },
}

/** The buttons under a wizard's pages */
export const WizardFooter = defineComponent({
  name: 'WizardFooter',
  mixins: [stringKey, inject<'wizard', Provided<FooterWizard>>('wizard')],
  props: {
    ...wizardFooterProps,
    isMobile: Boolean,
    reachYStart: { type: Boolean, default: true },
    reachYEnd: { type: Boolean, default: true },
    currentStep: { type: Object as PropType<Step | null>, default: null },
  },
  computed: {
    // False without a step as well as for a step that names no next one; in both cases `goOn`
    // finishes.
    hasNextStep(): boolean {
      return Boolean(this.currentStep?.getNextStepKey())
    },
    // Also true for a step that names no previous one but was reached by a way forward, since the
    // step remembers where that came from.
    hasPreviousStep(): boolean {
      return Boolean(this.currentStep?.getPreviousStepKey())
    },
    // Undefined while there is no step, so by default neither the start nor the next button shows
    // then.
    stepType(): string | undefined {
      return this.currentStep?.getType()
    },
  },
  methods: {
    // Only null and undefined fall back: `show: false` hides a button that usually shows.
    // Functions run during the render, with null when there is no step, so they must cope with
    // that.
    valueFor<Value>(value: PerStep<Value> | undefined, usual: Value): Value {
      const given =
        typeof value === 'function'
          ? (value as (step: Step | null) => Value)(this.currentStep)
          : value
      return given ?? usual
    },
    // On a last step this calls `finish` directly, so the step's `preEnterNextStep` is not asked
    // there, even if it would have named another step.
    goOn(): void {
      const wizard = this.wizard?.instance
      if (this.hasNextStep) wizard?.toNextStep()
      else wizard?.finish()
    },
    act(behavior: Behavior, event: Event): void {
      const wizard = this.wizard?.instance
      if (behavior === 'back') wizard?.toPreviousStep()
      else if (behavior === 'next') this.goOn()
      else if (behavior === 'leftButton') wizard?.onClickLeftButton(event)
    },
    // `shows`, `disabled` and `text` are the usual values that overrides may change; what remains
    // goes to the button as it is.
    renderButton(
      name: Behavior | 'start',
      {
        shows,
        disabled,
        text,
        ...button
      }: {
        readonly shows: boolean
        readonly disabled: boolean
        readonly text: string
        readonly [property: string]: unknown
      },
    ): VNode | undefined {
      const own = this.customButtonsGroup[name] ?? {}
      // Whether the left button shows is for the wizard's `showLeftButton` alone.
      if (!(name === 'leftButton' ? shows : this.valueFor(own.show, shows))) return undefined
      // An override can swap roles: `next` with the behavior `leftButton` keeps its place and
      // caption but makes the wizard emit `left-button`.
      const behavior = name === 'start' ? 'next' : (own.behavior ?? name)
      // Here an empty text falls back too, unlike in `valueFor`, so a button can't lose its
      // caption.
      const caption = this.valueFor(own.text, '') || text
      return (
        <Button
          key={name}
          type="footbar"
          activeFormItem={false}
          orliId={partId(this, name === 'leftButton' ? 'left-button' : name)}
          {...button}
          {...this.valueFor(own.button, {})}
          disabled={this.valueFor(own.disabled, disabled)}
          onClick={(event: Event) => this.act(behavior, event)}
        >
          {{ default: () => caption }}
        </Button>
      )
    },
    renderLeftButton(): VNode | undefined {
      return this.renderButton('leftButton', {
        shows: this.showLeftButton,
        disabled: false,
        text: this.leftButtonText || this._i18n('common', 'skip'),
        type: this.leftButtonType,
        suffix: this.leftButtonSuffix,
        class: ['left-btn', this.leftButtonCls],
      })
    },
    // An override that shows it on a normal step makes it replace the other buttons, because
    // `render` draws either this one or the rest.
    renderStart(): VNode | undefined {
      return this.renderButton('start', {
        shows: this.stepType === 'welcome',
        disabled: this.nextStepDisabled,
        text: this._i18n('common', 'start'),
        suffix: 'main',
      })
    },
    renderButtons() {
      const status = {
        show: this.showStatusBar,
        state: this.statusBarState,
        loadingText: this.statusBarLoadingText,
        successText: this.statusBarSuccessText,
        errorText: this.statusBarErrorText,
      }
      // On small screens the left button moves in with the others, and the status bar is left out.
      return [
        !this.isMobile && (
          <div class="left-area button-region">
            {this.renderLeftButton()}
            <StatusBar class="status-bar" {...status} />
          </div>
        ),
        <div class="button-group pull-right button-region">
          {this.isMobile && this.renderLeftButton()}
          {this.renderButton('back', {
            shows: this.hasPreviousStep,
            disabled: this.previousStepDisabled,
            text: this._i18n('common', 'back'),
            suffix: 'cancel',
          })}
          {this.renderButton('next', {
            shows: this.stepType === 'normal',
            disabled: this.nextStepDisabled,
            text: this._i18n('common', this.hasNextStep ? 'next' : 'commit'),
            suffix: 'main',
          })}
        </div>,
      ]
    },
  },
  render() {
    const { isMobile, reachYStart, reachYEnd } = this
    const states = { mobile: isMobile, 'reach-y-start': reachYStart, 'reach-y-end': reachYEnd }
    const start = this.renderStart()
    return (
      <div class={['v-wizard-footer', this.stepType, states]}>
        {start ? (
          <div class="button-group center button-region">{start}</div>
        ) : (
          this.renderButtons()
        )}
      </div>
    )
  },
})
