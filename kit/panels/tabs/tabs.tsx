import { defineComponent, withDirectives } from 'vue'
import { useConfigConsumer } from '#kit/core/config/config-consumer.ts'
import { deprecate } from '#kit/core/console.ts'
import { orliId, partId } from '#kit/core/directives/orli-id.ts'
import { arrowStep } from '#kit/core/dom/arrow-step.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { inject, provide } from '#kit/core/provide.ts'
import { Layout } from '#kit/services/layout/layout.tsx'
import { TabFooter } from './tab-footer.tsx'
import { tabStrip } from './tab-strip.tsx'
import '#kit/core/theme.css'
import './tabs.css'

type Reach = 'reachYStart' | 'reachYEnd'

/** Several pages of content of which one shows, under a row of their names. */
export const Tabs = defineComponent({
  name: 'Tabs',
  mixins: [tabStrip, useConfigConsumer('tabs'), provide('tabs'), inject('info-board')],
  props: {
    /** Whether there is a footer; an info board has none in any case. */
    fbar: { type: Boolean, default: true },
    /** Deprecated: use `fbar`. */
    hasFbar: { type: Boolean, default: true },
    confirmText: String,
    cancelText: String,
    layoutType: { type: String, default: 'content' },
    layoutOrder: { type: Number, default: 0 },
    /** Names the class by which style sheets tell this look from older ones: "v7" */
    styleVersion: { type: Number, default: 7 },
  },
  emits: eventNames(
    'cancel',
    'confirm',
    // Both with whether the content of the active pane is scrolled to that end
    'reachYStart',
    'reachYEnd',
  ),
  data: () => ({
    /** The content of the active pane is scrolled to its upper end, to its lower end. */
    reachYStart: true,
    reachYEnd: true,
  }),
  computed: {
    inInfoBoard(): boolean {
      return this['info-board'] !== undefined
    },
    hasFooter(): boolean {
      return !this.inInfoBoard && this.fbar && this.hasFbar
    },
  },
  mounted() {
    if (!this.hasFbar) deprecate('hasFbar', 'fbar', this)
  },
  methods: {
    /**
     * The active pane tells that its content is scrolled to an end, or away from it. One that becomes active
     * as it was left tells nothing: what was told last stays.
     */
    takeReach(end: Reach, reached: boolean): void {
      this[end] = reached
      $emit(this, end, reached)
    },
    handleKeydown(event: KeyboardEvent): void {
      const step = arrowStep(event, this.$el)
      if (!step) return
      event.preventDefault()
      this.focusTabBeside(step)
    },
    renderFooter() {
      const { confirmText, cancelText } = this
      return (
        this.$slots.fbar?.() ?? (
          <TabFooter
            confirmText={confirmText}
            cancelText={cancelText}
            orliId={partId(this, 'fbar')}
            onCancel={() => $emit(this, 'cancel')}
            onConfirm={() => $emit(this, 'confirm')}
          />
        )
      )
    },
  },
  render() {
    const reach = { 'reach-y-start': this.reachYStart, 'reach-y-end': this.reachYEnd }
    const bar = { role: 'tablist', onKeydown: this.handleKeydown }
    const content = () => [
      <Layout type="tab-tbar" class="v-tabs-bar" {...bar}>
        {{ default: this.renderBar }}
      </Layout>,
      <Layout type="tab-body" class={['v-tabs-tab-content', reach]}>
        {{ default: () => this.$slots.default?.() }}
      </Layout>,
      // No browser knows the role "tabfooter": it only marks the element.
      this.hasFooter && (
        <Layout type="tab-fbar" class={['v-tabs-footer', reach]} {...{ role: 'tabfooter' }}>
          {{ default: this.renderFooter }}
        </Layout>
      ),
    ]
    return withDirectives(
      <Layout
        type={`tabs.${this.layoutType}`}
        order={this.layoutOrder}
        class={[`v${this.getTabsConfigValue('styleVersion')}`, 'v-tabs', { mobile: this.isMobile }]}
      >
        {{ default: content }}
      </Layout>,
      [[orliId]],
    )
  },
})
