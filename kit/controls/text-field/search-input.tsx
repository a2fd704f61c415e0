/*
 * Draws a search or filter box on top of the kit's text field, with an icon on the left and, if
 * the owner asks, a panel of finer settings. `advancedSide` settles which icon belongs to the
 * panel; a click on the other one is merely passed on to the owner. The open state is
 * `showAdvanced`, which the icons toggle and `render` reads to add the panel through a portal.
 * Clicks on the field or outside the panel close it again.
 */
import {
  type CSSProperties,
  defineComponent,
  mergeProps,
  type PropType,
  type VNode,
  withDirectives,
} from 'vue'
import type { AlignmentRecord } from '#kit/core/align/use-align.ts'
import { Button } from '#kit/core/button/button.tsx'
import { clickoutside } from '#kit/core/directives/clickoutside.ts'
import { orliId, partId } from '#kit/core/directives/orli-id.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { olderAlignmentProps, withOlderAlignment } from '#kit/core/popup/older-alignment.ts'
import { hasPopupContainer } from '#kit/core/popup/popup-container.ts'
import { Portal } from '#kit/core/popup/portal.tsx'
import { tooltip } from '#kit/core/tooltip/tooltip.ts'
import type { TooltipHost } from '#kit/core/tooltip/tooltip-host.ts'
import { advancedPanel } from '../advanced-panel.ts'
import { iconAsButton } from '../icon-as-button.ts'
import { Input } from './text-field.tsx'
import '../search-icons.ts'
import './search-input.css'

type Side = 'left' | 'right'

/** Replaces parts of a button of the advanced panel. */
interface PanelButton {
  readonly text?: string
  readonly clickHandler?: () => void
}

/**
 * Shared by both footer buttons: false leaves the button out, true draws it with its default text,
 * and an object draws it with parts replaced.
 */
const panelButton = { type: [Boolean, Object] as PropType<boolean | PanelButton>, default: false }

/** A search or filter box. Its owner may add a panel with finer settings. */
export const SearchInput = defineComponent({
  name: 'SearchInput',
  extends: Input,
  mixins: [hasPopupContainer, advancedPanel],
  props: {
    mode: { type: String as PropType<'search' | 'filter'>, default: 'search' },
    /** Whether there is a panel, and on which side its icon stands */
    advanced: {
      type: [Boolean, Object] as PropType<boolean | { readonly icon?: Side }>,
      default: false,
    },
    resetBtn: panelButton,
    searchBtn: panelButton,
    searchIconActive: Boolean,
    /** Elements that count as inside the panel */
    getExtraElements: Function as PropType<() => Element | readonly Element[]>,
    advancedStyle: { type: Object as PropType<CSSProperties>, default: () => ({}) },
    portalProps: { type: Object, default: () => ({}) },
    ...olderAlignmentProps,
  },
  emits: eventNames('click-icon', 'click-advanced-icon'),
  computed: {
    // True and `{}` both give "left", `{ icon: 'right' }` gives "right". Without a panel it is
    // undefined, which equals neither side, so no icon counts as the panel's.
    advancedSide(): Side | undefined {
      if (!this.advanced) return undefined
      return (typeof this.advanced === 'object' && this.advanced.icon) || 'left'
    },
    panelAlignment(): AlignmentRecord {
      return withOlderAlignment(this.innerAlignment, this)
    },
  },
  methods: {
    focusInput(): void {
      this.setFocus()
    },
    /** Also for clicks in a disabled field, of which the owner hears. Only the panel stays closed then. */
    clickIcon(side: Side, event: MouseEvent): void {
      // The icon lies inside the area whose click handler closes the panel. If the click bubbled
      // on, it would undo the toggling below.
      event.stopPropagation()
      // With `{ icon: 'right' }`, a click on the left icon ends here and leaves the panel as it
      // is.
      if (this.advancedSide !== side) {
        $emit(this, 'click-icon')
        return
      }
      $emit(this, 'click-advanced-icon')
      // The icon's tooltip would cover the panel.
      ;(event.currentTarget as TooltipHost)._ovc_tooltip_e_hide_cb?.()
      this.toggleAdvancedPanel()
    },
    renderIcon(side: Side): VNode {
      const { mode, disabled, showAdvanced, searchIconActive } = this
      const isAdvanced = this.advancedSide === side
      // In "search" mode the left icon is `select-search`, or `select-advanced-search` when it
      // opens the panel. The right one is `select-adjust` in either mode.
      const name = side === 'right' ? 'adjust' : isAdvanced ? `advanced-${mode}` : mode
      const tip = this._i18n('uicommon', 'advanced_search')
      const icon = {
        name: `select-${name}`,
        class: [
          side === 'left' && 'search-icon',
          {
            'show-advanced-panel': isAdvanced && showAdvanced,
            active: searchIconActive || (side === 'right' && showAdvanced),
          },
        ],
        svgIconSet: side === 'left' ? 'set01' : 'set13',
        type: this.iconType,
        disabled,
        ...iconAsButton(isAdvanced ? tip : this._i18n('common', 'search_now_placeholder'), event =>
          this.clickIcon(side, event),
        ),
        'aria-expanded': isAdvanced ? showAdvanced : undefined,
      }
      // Only the panel's icon has a tooltip; for the other the directive gets false.
      return withDirectives(<Icon {...icon} />, [[tooltip, isAdvanced && tip]])
    },
    renderPanelButton(
      role: 'reset' | 'search',
      setting: boolean | PanelButton,
      text: string,
    ): VNode | undefined {
      if (!setting) return undefined
      // The owner's object is spread last, so its parts win: `{ clickHandler }` keeps the default
      // text, while `{ text: 'Go' }` replaces it and leaves a button that calls nothing. A setting
      // of true spreads nothing.
      const button = { text, ...(typeof setting === 'object' && setting) }
      return (
        <Button
          type="footbar"
          suffix={role === 'search' ? 'main' : 'cancel'}
          orliId={partId(this, `${role}-btn`)}
          activeFormItem={false}
          onClick={() => button.clickHandler?.()}
        >
          {{ default: () => button.text }}
        </Button>
      )
    },
    renderPanelFooter() {
      const buttons = [
        this.renderPanelButton('reset', this.resetBtn, this._i18n('common', 'reset')),
        this.renderPanelButton(
          'search',
          this.searchBtn,
          this._i18n('common', 'search_now_placeholder'),
        ),
      ]
      // A button that isn't wanted is undefined in the list. With both missing there is no footer
      // at all, rather than an empty bar.
      if (!buttons.some(Boolean)) return undefined
      return <div class="v-search-input-advanced-footbar">{buttons}</div>
    },
    renderPanel(): VNode {
      const panel = () => (
        // biome-ignore lint/a11y/noStaticElementInteractions: what is inside has the keys
        <div
          class="v-search-input-advanced"
          style={this.advancedStyle}
          onKeydown={this.handlePanelKeydown}
        >
          {this.$slots['advanced-panel']?.({ display: String(this.currentValue) })}
          {this.$slots['advanced-panel-footer']?.() ?? this.renderPanelFooter()}
        </div>
      )
      // `mergeProps` lets later objects win, so `portalProps` can replace the anchor or the
      // alignment, whereas classes, styles and listeners of both are combined. The anchor is this
      // component's root element, which exists only after the first rendering.
      const portal = mergeProps(
        {
          mountTo: this.getContainerEl(),
          anchor: this.$el,
          alignment: this.panelAlignment,
          acquireZIndex: true,
        },
        this.portalProps,
      )
      // The entries after the directive are its value, its argument and its modifiers.
      // `elementsOfPanel` is handed over uncalled, so the owner's extra elements needn't be known
      // when the panel is drawn.
      const content = () =>
        withDirectives(panel(), [
          [clickoutside, this.closeAdvancedPanel, this.elementsOfPanel, { children: true }],
        ])
      return <Portal {...portal}>{{ default: content }}</Portal>
    },
    // The owner may give one element, a list or nothing; this makes a list of each, an empty one
    // for nothing.
    elementsOfPanel(): readonly Element[] {
      const extra = this.getExtraElements?.() ?? []
      return extra instanceof Element ? [extra] : extra
    },
  },
  // Takes the place of the render function inherited from `Input`, while `renderInput` and
  // `renderSuffix` still supply the inner parts. The panel is a sibling of the area, not its
  // child, since a click that reaches the area closes the panel.
  render() {
    const { $slots, advancedSide } = this
    const area = {
      class: [
        'input-container search-filter',
        {
          'only-suffix-icons': this.showsClearIcon && !$slots.suffix,
          'has-right-advanced-icon': advancedSide === 'right',
        },
      ],
      onClick: this.closeAdvancedPanel,
    }
    const root = (
      // biome-ignore lint/a11y/noStaticElementInteractions: the field inside acts, this only tells
      // biome-ignore lint/a11y/useKeyWithClickEvents: see above
      <div
        class={['v-search-input', this.wrapperClasses]}
        onClick={this.handleClick}
        onKeydown={this.handlePanelKeydown}
      >
        <div ref="container" {...area}>
          <div class="v-textfield-input-wrapper search-filter">
            {this.renderIcon('left')}
            {$slots.prefix?.()}
            {this.renderInput()}
            {this.renderSuffix()}
            {advancedSide === 'right' && this.renderIcon('right')}
          </div>
        </div>
        {this.showAdvanced && this.advanced && this.renderPanel()}
      </div>
    )
    return withDirectives(root, [[orliId]])
  },
})
