/*
 * Renders a heading with a group of entries below it that may fold. Caption, arrow, indentation
 * and the state `innerCollapsed` come from `moduleEntry`, here folding by default; `toggle` flips
 * that state and emits nothing.
 */
import { defineComponent } from 'vue'
import { clickByKey } from '#kit/core/dom/click-by-key.ts'
import { moduleEntry } from './module-entry.tsx'

/** A heading over some options. It chooses nothing. */
export const ModuleListSection = defineComponent({
  name: 'ModuleListSection',
  mixins: [moduleEntry({ foldsByDefault: true })],
  methods: {
    toggle(): void {
      // The click handler is attached in either case, so a section that doesn't fold has to be
      // turned away here.
      if (this.canCollapse) this.innerCollapsed = !this.innerCollapsed
    },
  },
  render() {
    const { $slots, level, canCollapse, innerCollapsed, display } = this
    const root = {
      class: [
        'module-item-wrapper module-item-section',
        {
          collapsed: innerCollapsed,
          collapsible: canCollapse,
          'has-indent': level > 0,
          'is-sub-module': this.isSubModule,
        },
      ],
      role: 'group',
      'aria-label': display,
      style: { '--indent': level },
    }
    // A section that can't fold gets no role and no tab stop: spreading false adds nothing.
    const heading = {
      class: 'module-item-content',
      ...(canCollapse && { role: 'button', tabindex: 0, 'aria-expanded': !innerCollapsed }),
      onClick: this.toggle,
      onKeydown: clickByKey,
    }
    return (
      <div {...root}>
        <div class="module-item">
          <div {...heading}>
            {canCollapse && this.renderArrow()}
            {this.renderCaption('module-section-item-text')}
          </div>
          <div class="action-wrapper">{$slots.action?.()}</div>
        </div>
        {this.renderContent('module-options')}
      </div>
    )
  },
})
