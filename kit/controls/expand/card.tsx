/*
 * Draws a box with an optional header and a body that is there only while `innerExpanded` is set.
 * That state starts from the `expanded` prop and then follows two sources: later changes of the
 * prop, and the button in the header of an expandable card.
 */
import { defineComponent } from 'vue'
import { uuid } from '#kit/core/fresh-id.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import { vIconChevronDown, vIconChevronUp } from '#kit/core/icon/icon-registry.ts'
import { iconify } from '#kit/core/icon/iconify.ts'
import { withWrap } from '#kit/core/render/with-wrap.ts'
import { Layout } from '#kit/services/layout/layout.tsx'
import { iconAsButton } from '../icon-as-button.ts'
import { SlideUpDownTransition } from './slide-up-down-transition.tsx'
import '#kit/core/theme.css'
import './card.css'

registerIcon('card-arrow-up', vIconChevronUp)
registerIcon('card-arrow-down', vIconChevronDown)

const WithSlide = withWrap(SlideUpDownTransition)

/** A titled box whose content can be folded away. */
export const Card = defineComponent({
  name: 'Card',
  mixins: [iconify],
  props: {
    title: String,
    hasHeader: { type: Boolean, default: true },
    expandable: Boolean,
    expanded: { type: Boolean, default: true },
    /** Decides the room around the content: "regular", or "compact" for less */
    layoutType: { type: String, default: 'regular' },
    /** Place among the layout nodes beside it */
    layoutOrder: { type: Number, default: 0 },
  },
  data() {
    // A prop can't be written from inside, so the card folds a copy. The id is fresh for each
    // card, so the button refers to the title of its own card.
    return { innerExpanded: this.expanded, titleId: `card-${uuid()}` }
  },
  watch: {
    expanded(expanded: boolean) {
      // Runs only when the prop changes: if the person folds a card whose prop is true, passing
      // true again doesn't open it.
      this.innerExpanded = expanded
    },
  },
  methods: {
    toggleExpand(): void {
      this.innerExpanded = !this.innerExpanded
    },
    renderHeader() {
      // The title slot takes precedence over the prop. The button is labelled by the title
      // element, so it gets a name from the slot even where the prop is missing.
      const { $slots, title = '', innerExpanded } = this
      return (
        <div class="v-card-header">
          <div id={this.titleId} class="v-card-title">
            {$slots.title?.() ?? title}
          </div>
          <div class="actions-wrapper">
            {$slots['header-actions']?.()}
            {this.expandable && (
              <Icon
                name={innerExpanded ? 'card-arrow-up' : 'card-arrow-down'}
                svgIconSet="set01"
                type={this.iconType}
                aria-expanded={innerExpanded}
                aria-labelledby={this.titleId}
                {...iconAsButton(title, this.toggleExpand)}
              />
            )}
          </div>
        </div>
      )
    },
  },
  render() {
    const { hasHeader, expandable, innerExpanded, $slots } = this
    // A folded body isn't hidden but removed, so components in the slot lose their state. This
    // goes by `innerExpanded` alone: a card that isn't expandable also has no body while
    // `expanded` is false.
    const body = () => (innerExpanded ? [<div class="v-card-body">{$slots.body?.()}</div>] : [])
    return (
      <Layout
        class="v-card-wrapper"
        type={`card.${this.layoutType}${hasHeader ? '-has-header' : ''}`}
        order={this.layoutOrder}
      >
        {{
          default: () => [
            hasHeader && this.renderHeader(),
            <WithSlide wrap={expandable}>{{ default: body }}</WithSlide>,
          ],
        }}
      </Layout>
    )
  },
})
