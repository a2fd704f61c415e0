import { type CSSProperties, defineComponent, nextTick, type PropType, withDirectives } from 'vue'
import { useConfigConsumer } from '#kit/core/config/config-consumer.ts'
import { orliId, partId } from '#kit/core/directives/orli-id.ts'
import { addIntersectionListener } from '#kit/core/dom/observers.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { inject, type Provided, provide } from '#kit/core/provide.ts'
import { Scrollbar } from '#kit/core/scrollbar/scrollbar.tsx'
import { isMobileUpTo, mobileBreakpointProp } from '#kit/services/breakpoint/mobile-breakpoint.ts'
import { Layout } from '#kit/services/layout/layout.tsx'
import { WizardFooter, wizardFooterProps } from './wizard-footer.tsx'
import type { WizardStep } from './wizard-step.tsx'
import '#kit/core/theme.css'
import './wizard.css'

type Step = InstanceType<typeof WizardStep>

/** What a wizard tells the window around it */
export interface WizardHost {
  readonly inFitBreakpoint?: boolean
  setCurrentStep?(step: { readonly headline?: string | false }): void
  setReachStartEnd?(start: boolean, end: boolean): void
  onHeadlineIntersection?(): void
  onStepScrolled?(offset: number): void
}

/** px of scrolling over which the page's own headline fades out */
const headlineFade = 4

/** Leads through pages, each of which names the one that follows it. */
export const Wizard = defineComponent({
  name: 'Wizard',
  mixins: [
    provide('wizard'),
    useConfigConsumer('wizard'),
    inject<'wizard-window', Provided<WizardHost>>('wizard-window'),
  ],
  props: {
    ...wizardFooterProps,
    activeStepKey: String,
    wizardStyle: { type: Object as PropType<CSSProperties>, default: () => ({}) },
    stepCtStyle: { type: Object as PropType<CSSProperties>, default: () => ({}) },
    layoutType: { type: String, default: 'basic' },
    mobileBreakpoint: mobileBreakpointProp,
    /** Marks the page while it is scrolled to an end. */
    detectScroll: Boolean,
  },
  emits: eventNames('current-step', 'step-scroll', 'left-button'),
  data: () => ({
    /** The key of the step that shows; `activeStepKey` is the one that the app has asked for last. */
    activateStepKey: undefined as string | undefined,
    /** The step that the person has just left by its way forward: the one that comes up leads back to it. */
    previousStepKey: undefined as string | undefined,
    currentStep: null as Step | null,
    steps: [] as Step[],
    headlineOpacity: 1,
    reachYStart: true,
    reachYEnd: true,
    stopWatchingHeadline: undefined as (() => void) | undefined,
  }),
  computed: {
    host(): WizardHost | undefined {
      return this['wizard-window']?.instance
    },
    headline(): string | false | undefined {
      return this.currentStep?.headline
    },
    hasHeadline(): boolean {
      return this.headline !== false
    },
    isMobile(): boolean {
      return isMobileUpTo(this.mobileBreakpoint, this)
    },
  },
  watch: {
    activeStepKey(key?: string) {
      this.activateStepKey = key
    },
    async activateStepKey() {
      this.activateSteps()
      await nextTick()
      // All pages scroll in the same place; each one starts at its top.
      this.scrollbar()?.resetScrollTop()
      this.updateScrollbar()
      this.detectReachStartEnd()
    },
    /** Each page that has a headline after one without gets a new element for it. */
    hasHeadline: {
      handler() {
        this.watchHeadline()
      },
      flush: 'post',
    },
  },
  async mounted() {
    // An app that gives no key has a step without one. The key then stays undefined, so no watcher shows that step.
    if (this.activeStepKey === undefined) this.activateSteps()
    this.activateStepKey = this.activeStepKey
    await nextTick()
    this.detectReachStartEnd()
    this.watchHeadline()
  },
  beforeUnmount() {
    this.stopWatchingHeadline?.()
  },
  methods: {
    scrollbar(): InstanceType<typeof Scrollbar> | undefined {
      return this.$refs.scrollbar as InstanceType<typeof Scrollbar> | undefined
    },
    addStep(step: Step): void {
      this.steps.push(step)
      // The app may ask for a step before it adds it.
      if (step.stepKey !== undefined && step.stepKey === this.activateStepKey) step.activate()
    },
    removeStep(step: Step): void {
      this.steps = this.steps.filter(other => other !== step)
      if (this.currentStep === step) this.currentStep = null
    },
    activateSteps(): void {
      for (const step of this.steps) {
        if (step.stepKey === this.activateStepKey) step.activate()
        else step.deactivate()
      }
    },
    setCurrentStep(step: Step): void {
      this.currentStep = step
      if (this.previousStepKey) step.setAutoPreviousStepKey(this.previousStepKey)
      this.previousStepKey = undefined
      $emit(this, 'current-step', step)
      this.host?.setCurrentStep?.(step)
    },
    /** Called by the step that is left, as the next one; `toNextStep` asks that step to go on. */
    onNextStep(key?: string): void {
      this.previousStepKey = this.activateStepKey
      this.activateStepKey = key
    },
    onPreviousStep(key?: string): void {
      this.previousStepKey = undefined
      this.activateStepKey = key
    },
    toNextStep(): void {
      void this.currentStep?.nextStep()
    },
    toPreviousStep(): void {
      void this.currentStep?.previousStep()
    },
    finish(): void {
      this.currentStep?.finished?.()
    },
    onClickLeftButton(event?: Event): void {
      $emit(this, 'left-button', event)
    },

    updateScrollbar(): void {
      this.scrollbar()?.update()
    },
    handleScrollbar(): void {
      this.detectReachStartEnd()
      const offset = this.scrollbar()?.getScrollTop() ?? 0
      $emit(this, 'step-scroll', offset)
      this.onStepScrolled(offset)
    },
    onStepScrolled(offset: number): void {
      this.headlineOpacity = 1 - Math.min(offset, headlineFade) / headlineFade
      this.host?.onStepScrolled?.(offset)
    },
    watchHeadline(): void {
      this.stopWatchingHeadline?.()
      const { headline } = this.$refs
      this.stopWatchingHeadline =
        headline instanceof HTMLElement
          ? addIntersectionListener(headline, this.onHeadlineIntersection)
          : undefined
    },
    onHeadlineIntersection(): void {
      this.host?.onHeadlineIntersection?.()
    },
    detectReachStartEnd(): void {
      const view = this.scrollbar()?.getScrollEl()
      if (!view || !this.getWizardConfigValue('detectScroll')) return
      this.reachYStart = view.scrollTop <= 0
      // Browsers round the heights, but not how far the page is scrolled.
      this.reachYEnd = view.scrollTop + view.clientHeight >= view.scrollHeight - 1
      this.host?.setReachStartEnd?.(this.reachYStart, this.reachYEnd)
    },

    renderPages() {
      const opacity = this.host?.inFitBreakpoint ? this.headlineOpacity : undefined
      return [
        this.hasHeadline && (
          // The focus may stay on the button that leads from page to page.
          <div class="headline-wrap" aria-live="polite">
            <div ref="headline" class="headline" style={{ opacity }}>
              {this.headline}
            </div>
          </div>
        ),
        <Layout type="wizard-step-container" class="step-container">
          {{ default: () => this.$slots.default?.() }}
        </Layout>,
      ]
    },
    renderFooter() {
      const { currentStep, toNextStep, toPreviousStep, finish, $slots } = this
      if ($slots.footer) return $slots.footer({ currentStep, toNextStep, toPreviousStep, finish })
      const passedOn = Object.fromEntries(
        Object.keys(wizardFooterProps).map(name => [name, Reflect.get(this.$props, name)]),
      )
      const { isMobile, reachYStart, reachYEnd } = this
      const footer = { ...passedOn, currentStep, isMobile, reachYStart, reachYEnd }
      return <WizardFooter {...footer} orliId={partId(this, 'fbar')} />
    },
  },
  render() {
    const detects: boolean = this.getWizardConfigValue('detectScroll')
    const reached = {
      'reach-y-start': detects && this.reachYStart,
      'reach-y-end': detects && this.reachYEnd,
    }
    const showsFooter = this.currentStep?.showFooter ?? true
    const content = () => [
      <div class={['step-wrap', reached]} style={this.stepCtStyle}>
        <Scrollbar
          ref="scrollbar"
          class="step-scrollbar"
          onScroll={this.handleScrollbar}
          onIsActive={this.detectReachStartEnd}
        >
          {{ default: this.renderPages }}
        </Scrollbar>
      </div>,
      showsFooter && this.renderFooter(),
    ]
    const root = {
      type: `wizard.${this.layoutType}`,
      class: ['v-wizard', { mobile: this.isMobile }],
      style: this.wizardStyle,
    }
    return withDirectives(<Layout {...root}>{{ default: content }}</Layout>, [[orliId]])
  },
})
