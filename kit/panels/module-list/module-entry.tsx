import { defineComponent, type PropType, type VNodeChild, vShow, withDirectives } from 'vue'
import { SlideUpDownTransition } from '#kit/controls/expand/slide-up-down-transition.tsx'
import { Icon } from '#kit/core/icon/icon.tsx'
import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import { vIconChevronDown, vIconChevronUp } from '#kit/core/icon/icon-registry.ts'
import { iconify } from '#kit/core/icon/iconify.ts'
import { inject, type Provided } from '#kit/core/provide.ts'
import { tooltip } from '#kit/core/tooltip/tooltip.ts'
import type { TooltipValue } from '#kit/core/tooltip/tooltip-options.ts'

registerIcon('module-list-section-arrow-up', vIconChevronUp)
registerIcon('module-list-section-arrow-down', vIconChevronDown)

interface Collapsible {
  readonly enabled?: boolean
  /** Whether an arrow shows that the entry folds */
  readonly icon?: boolean
}

/** What the options and the sections of a module list share: a caption, and content that may fold. */
export const moduleEntry = ({ foldsByDefault }: { readonly foldsByDefault: boolean }) =>
  defineComponent({
    mixins: [iconify, inject<'module-list-option', Provided>('module-list-option')],
    props: {
      display: { type: String, default: '' },
      collapsible: {
        type: [Boolean, Object] as PropType<boolean | Collapsible>,
        default: foldsByDefault,
      },
      collapsed: Boolean,
      /** Level of the indentation; by default, what stands in an option is at level 1. */
      indent: [Number, String],
      /** False for none, an object for one of its own; else the caption, where that is cut off */
      tooltip: { type: [Boolean, Object] as PropType<TooltipValue | true>, default: undefined },
    },
    data() {
      return { innerCollapsed: this.collapsed }
    },
    computed: {
      isSubModule(): boolean {
        return this['module-list-option'] !== undefined
      },
      level(): number {
        return Number(this.indent ?? this.isSubModule)
      },
      canCollapse(): boolean {
        const { collapsible } = this
        return typeof collapsible === 'object' ? (collapsible.enabled ?? true) : collapsible
      },
      captionTip(): TooltipValue {
        if (this.tooltip === false || typeof this.tooltip === 'object') return this.tooltip
        return { content: this.display, overflowOnly: true }
      },
    },
    watch: {
      collapsed(collapsed: boolean) {
        this.innerCollapsed = collapsed
      },
    },
    methods: {
      renderCaption(className: string): VNodeChild {
        const caption = <span class={className}>{this.$slots.text?.() ?? this.display}</span>
        return withDirectives(caption, [[tooltip, this.captionTip]])
      },
      renderArrow(): VNodeChild {
        const hasArrow = typeof this.collapsible !== 'object' || (this.collapsible.icon ?? true)
        if (!hasArrow) return undefined
        const name = `module-list-section-arrow-${this.innerCollapsed ? 'down' : 'up'}`
        return (
          <Icon name={name} class="module-item-arrow" svgIconSet="set31" type={this.iconType} />
        )
      },
      renderContent(className: string): VNodeChild {
        // Folded options stay mounted: their heading shows that the chosen page is among them.
        const content = () =>
          withDirectives(<div class={className}>{this.$slots.default?.()}</div>, [
            [vShow, !this.innerCollapsed],
          ])
        return <SlideUpDownTransition>{{ default: content }}</SlideUpDownTransition>
      },
    },
  })
