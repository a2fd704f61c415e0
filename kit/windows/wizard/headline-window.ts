import { defineComponent, nextTick } from 'vue'
import { provide } from '#kit/core/provide.ts'

interface WizardPage {
  readonly headline?: string | false
}

/** What the mixin calls of the window that has it */
interface HeadlinedWindow {
  focus(): void
  clearStatus(): void
}

const windowOf = (mixin: unknown) => mixin as HeadlinedWindow

/** px of scrolling over which the subtitle appears */
const subTitleFade = 24

/**
 * For windows that hold a wizard: the headline of its page goes on in the title bar while the page is
 * scrolled.
 */
export const headlineWindow = defineComponent({
  mixins: [provide('wizard-window')],
  props: {
    width: { type: [String, Number], default: 480 },
    minWidth: { type: [String, Number], default: 420 },
    height: { type: [String, Number], default: 'auto' },
    minimizable: { type: Boolean, default: false },
  },
  data: () => ({
    wizardPage: undefined as WizardPage | undefined,
    subTitleOpacity: 0,
    /** px: the width of the title in the title bar, which the headline below it takes over */
    headerTitleWidth: 0,
    reachYStart: true,
    reachYEnd: true,
  }),
  computed: {
    /** Changes with the headline, also while its page is open. */
    subTitle(): string | false | undefined {
      return this.wizardPage?.headline
    },
  },
  methods: {
    async setCurrentStep(page: WizardPage): Promise<void> {
      this.wizardPage = page
      this.subTitleOpacity = 0
      // The button that led here may be gone, and the focus with it.
      await nextTick()
      windowOf(this).focus()
    },
    clearStatusBusy(): void {
      windowOf(this).clearStatus()
    },
    setReachStartEnd(start: boolean, end: boolean): void {
      this.reachYStart = start
      this.reachYEnd = end
    },
    onStepScrolled(offset: number): void {
      this.subTitleOpacity = Math.min(offset, subTitleFade) / subTitleFade
    },
    /** Called when the headline on the page comes into view or leaves it. */
    onHeadlineIntersection(): void {
      const header = this.$refs.header as { getTitleEl?(): HTMLElement } | undefined
      this.headerTitleWidth = header?.getTitleEl?.().offsetWidth ?? 0
    },
    /** A wizard scrolls by itself. */
    tryConstrainHeight(): void {},
    /** In the title bar, or below it where the window fills a small screen */
    subTitleText(isBelow: boolean): string {
      if (!this.subTitle) return ''
      return isBelow ? this.subTitle : ` - ${this.subTitle}`
    },
    /** The name of the window for those who don't see the page under its title */
    titleWithHeadline(title: string | undefined): string {
      return title ? title + this.subTitleText(false) : this.subTitleText(true)
    },
  },
})
