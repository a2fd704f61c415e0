import { defineComponent, type PropType, vShow, withDirectives } from 'vue'
import { deprecate } from '#kit/core/console.ts'
import { orliId } from '#kit/core/directives/orli-id.ts'
import { isPressByKey } from '#kit/core/dom/click-by-key.ts'
import { html2Text } from '#kit/core/dom/markup.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import { vIconChevronDown, vIconChevronUp } from '#kit/core/icon/icon-registry.ts'
import { iconify } from '#kit/core/icon/iconify.ts'
import { sanitizeMarkup } from '#kit/core/text/sanitize-markup.ts'
import { Layout } from '#kit/services/layout/layout.tsx'
import { SlideUpDownTransition } from './slide-up-down-transition.tsx'
import '#kit/core/theme.css'
import './fieldset.css'

registerIcon('fieldset-chevron-up', vIconChevronUp)
registerIcon('fieldset-chevron-down', vIconChevronDown)

interface FieldsetTitle {
  readonly text: string
  readonly format?: 'text' | 'html'
}

/** Part of a form under a title, which folds it away. */
export const Fieldset = defineComponent({
  name: 'Fieldset',
  mixins: [iconify],
  props: {
    /** Place among the layout nodes beside it */
    layoutOrder: { type: Number, default: 0 },
    prefixCls: { type: String, default: 'v-fieldset' },
    collapsible: { type: Boolean, default: true },
    collapseTriggerEvent: {
      type: String as PropType<'click' | 'dblclick' | 'none'>,
      default: 'click',
    },
    collapseIcon: { type: String as PropType<'left' | 'none'>, default: 'left' },
    collapsed: Boolean,
    title: { type: [String, Object] as PropType<string | FieldsetTitle>, default: '' },
    /** Deprecated: `title` takes markup, too, with the format "html". */
    titleHtml: String,
  },
  emits: eventNames(
    'header-click',
    'header-dblclick',
    'collapsestatechange',
    'update:collapsed',
    'beforebodyenter',
    'afterbodyenter',
    'beforebodyleave',
    'afterbodyleave',
  ),
  data() {
    return { isCollapsed: this.collapsed }
  },
  computed: {
    innerTitle(): FieldsetTitle {
      if (this.titleHtml !== undefined) {
        deprecate('titleHtml', 'title', this)
        return { text: this.titleHtml, format: 'html' }
      }
      return typeof this.title === 'string' ? { text: this.title } : this.title
    },
    label(): string {
      const { text, format } = this.innerTitle
      return format === 'html' ? html2Text(text) : text
    },
  },
  watch: {
    collapsed(collapsed: boolean) {
      this.isCollapsed = collapsed
    },
  },
  methods: {
    toggleCollapse(): void {
      if (!this.collapsible) return
      this.isCollapsed = !this.isCollapsed
      $emit(this, 'collapsestatechange', this.isCollapsed)
      $emit(this, 'update:collapsed', this.isCollapsed)
    },
    handleHeader(event: 'click' | 'dblclick'): void {
      $emit(this, `header-${event}`)
      if (this.collapseTriggerEvent === event) this.toggleCollapse()
    },
    handleKeydown(event: KeyboardEvent): void {
      if (!isPressByKey(event)) return
      event.preventDefault()
      if (this.collapseTriggerEvent !== 'none') this.toggleCollapse()
    },
    renderTitle() {
      const { text, format } = this.innerTitle
      const content =
        format === 'html' ? { innerHTML: sanitizeMarkup(text) } : { textContent: text }
      return <div class={`${this.prefixCls}-title`} {...content} />
    },
    renderHeader() {
      const { $slots, collapsible, isCollapsed } = this
      const hasIcon = collapsible && this.collapseIcon !== 'none'
      const header = {
        class: `${this.prefixCls}-title-wrapper`,
        onClick: () => this.handleHeader('click'),
        onDblclick: () => this.handleHeader('dblclick'),
      }
      return (
        <div {...header}>
          {$slots['collapse-icon']?.() ??
            (hasIcon && (
              <Icon
                name={isCollapsed ? 'fieldset-chevron-down' : 'fieldset-chevron-up'}
                class="v-fieldset-collapse-icon"
                svgIconSet="set15"
                type={this.iconType}
              />
            ))}
          {$slots.title?.() ?? this.renderTitle()}
        </div>
      )
    },
    renderBody() {
      const tell =
        (event: 'beforebodyenter' | 'afterbodyenter' | 'beforebodyleave' | 'afterbodyleave') =>
        (element: unknown) =>
          $emit(this, event, element)
      const body = () =>
        withDirectives(
          <Layout type="fieldset-body" class={`${this.prefixCls}-body`}>
            {{ default: () => this.$slots.default?.() }}
          </Layout>,
          [
            [vShow, !this.isCollapsed],
            [orliId, `${this.prefixCls}-slide-up-down`],
          ],
        )
      return (
        <SlideUpDownTransition
          onBeforeEnter={tell('beforebodyenter')}
          onAfterEnter={tell('afterbodyenter')}
          onBeforeLeave={tell('beforebodyleave')}
          onAfterLeave={tell('afterbodyleave')}
        >
          {{ default: body }}
        </SlideUpDownTransition>
      )
    },
  },
  render() {
    const { prefixCls, collapsible, isCollapsed } = this
    const root = {
      class: [prefixCls, { collapsible, collapsed: isCollapsed }],
      role: 'group',
      'aria-label': this.label,
      'aria-expanded': collapsible ? !isCollapsed : undefined,
      tabindex: 0,
      onKeydown: this.handleKeydown,
    }
    return (
      <Layout type="fieldset" order={this.layoutOrder} {...root}>
        {{ default: () => [this.renderHeader(), this.renderBody()] }}
      </Layout>
    )
  },
})
