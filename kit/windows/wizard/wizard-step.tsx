import { defineComponent, nextTick, type PropType, Transition, vShow, withDirectives } from 'vue'
import { orliId } from '#kit/core/directives/orli-id.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { inject, type Provided } from '#kit/core/provide.ts'
import { withWrap } from '#kit/core/render/with-wrap.ts'

/** What a step asks of its wizard */
interface StepsWizard {
  addStep(step: unknown): void
  removeStep(step: unknown): void
  setCurrentStep(step: unknown): void
  onNextStep(key: string): void
  onPreviousStep(key: string): void
  updateScrollbar(): void
}

/** A way to another step, by the hooks that the app has set for it */
interface StepMove {
  /** before the move, which it may refuse or lead elsewhere */
  readonly ask: (() => unknown) | undefined
  readonly usualKey: () => string | undefined
  readonly go: (key: string) => void
  readonly tell: (() => unknown) | undefined
}

const hook = Function as PropType<() => unknown>

const WithTransition = withWrap(Transition)

/** One page of a wizard. All steps exist, and one shows. */
export const WizardStep = defineComponent({
  name: 'WizardStep',
  mixins: [inject<'wizard', Provided<StepsWizard>>('wizard')],
  props: {
    type: {
      type: String as PropType<'normal' | 'welcome'>,
      default: 'normal',
      validator: (type: unknown) => type === 'normal' || type === 'welcome',
    },
    showTransition: { type: [Boolean, Object] as PropType<boolean | object>, default: false },
    stepKey: String,
    /** Without one, this is the last step. */
    nextStepKey: String,
    /** Where the way back leads; by default where the person came from */
    previousStepKey: String,
    headline: [String, Boolean] as PropType<string | false>,
    /** Before a move: false refuses it, a text leads to the step of that key instead. */
    preEnterNextStep: hook,
    preEnterPreviousStep: hook,
    postEnterNextStep: hook,
    postEnterPreviousStep: hook,
    /** Called where there is no next step. */
    finished: hook,
    showFooter: { type: Boolean, default: true },
  },
  emits: eventNames('activate', 'deactivate'),
  data: () => ({
    isActive: false,
    /** Where the person last came from */
    autoPreviousStepKey: undefined as string | undefined,
    /** A hook is deciding on a move. */
    isMoving: false,
  }),
  mounted() {
    this.wizard?.instance.addStep(this)
  },
  beforeUnmount() {
    this.wizard?.instance.removeStep(this)
  },
  methods: {
    getType(): string {
      return this.type
    },
    getNextStepKey(): string | undefined {
      return this.nextStepKey
    },
    getPreviousStepKey(): string | undefined {
      return this.previousStepKey || this.autoPreviousStepKey
    },
    setAutoPreviousStepKey(key: string): void {
      this.autoPreviousStepKey = key
    },
    activate(): void {
      this.wizard?.instance.setCurrentStep(this)
      this.isActive = true
      $emit(this, 'activate', this)
    },
    deactivate(): void {
      if (!this.isActive) return
      $emit(this, 'deactivate', this)
      this.isActive = false
    },
    nextStep(): Promise<void> {
      return this.move({
        ask: this.preEnterNextStep,
        usualKey: () => this.nextStepKey,
        go: key => this.wizard?.instance.onNextStep(key),
        tell: this.postEnterNextStep,
      })
    },
    previousStep(): Promise<void> {
      return this.move({
        ask: this.preEnterPreviousStep,
        usualKey: () => this.getPreviousStepKey(),
        go: key => this.wizard?.instance.onPreviousStep(key),
        tell: this.postEnterPreviousStep,
      })
    },
    /** While a hook decides on a move, further ones are ignored. Where no step is named, this one stays. */
    async move({ ask, usualKey, go, tell }: StepMove): Promise<void> {
      if (this.isMoving) return
      this.isMoving = true
      try {
        const answer = await ask?.()
        if (answer === false) return
        await nextTick()
        const key = typeof answer === 'string' ? answer : usualKey()
        if (key === undefined) return
        go(key)
        tell?.()
      } finally {
        this.isMoving = false
      }
    },
    updateWizard(): void {
      this.wizard?.instance.updateScrollbar()
    },
  },
  render() {
    // Without a transition, the page itself takes what its owner gives the step.
    const root = this.showTransition ? {} : this.$attrs
    const page = () => [
      withDirectives(
        <div class="v-wizard-step" {...root}>
          {this.$slots.default?.()}
        </div>,
        [[vShow, this.isActive], [orliId]],
      ),
    ]
    const transition = {
      name: 'fade',
      ...(typeof this.showTransition === 'object' && this.showTransition),
      onAfterEnter: this.updateWizard,
      onAfterLeave: this.updateWizard,
    }
    return (
      <WithTransition wrap={this.showTransition} {...transition}>
        {{ default: page }}
      </WithTransition>
    )
  },
})
