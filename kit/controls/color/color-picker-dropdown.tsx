/*
 * Draws common, default and custom swatches as separate lists but counts them in one joined list,
 * so that a single index tells which is active. That index is looked up whenever the current
 * colour changes, and moved by clicks and arrow keys, which also tell the owner of the choice.
 * Arrow keys choose and leave the dropdown open; a click, Enter, Escape or the reset button asks
 * the owner to close it.
 */
import { defineComponent, type PropType, type VNode, withDirectives } from 'vue'
import { clampValue } from '#kit/core/clamp-value.ts'
import { autoFocus } from '#kit/core/directives/auto-focus.ts'
import { orliId, partId } from '#kit/core/directives/orli-id.ts'
import { gridStep } from '#kit/core/dom/arrow-step.ts'
import { closeByEscape } from '#kit/core/dom/close-by-escape.ts'
import { isEnter } from '#kit/core/dom/keys.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { TrapFocus } from '#kit/core/focus/trap-focus.tsx'
import { uuid } from '#kit/core/fresh-id.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import { vIconColorReset, vIconPaintBucket } from '#kit/core/icon/icon-registry.ts'
import { iconify } from '#kit/core/icon/iconify.ts'
import { stringKey } from '#kit/core/text/string-key.ts'
import { commonColors, defaultColors, rowLength } from './color-lists.ts'
import { type ColorOption, toHex, toPaint } from './color-values.ts'
import './color-picker.css'

// The names have to match those that `renderCommand` builds: `color-picker-` and the name of the
// command.
registerIcon('color-picker-reset', vIconColorReset)
registerIcon('color-picker-custom', vIconPaintBucket)

/** Three rows. Further ones aren't shown. */
const mostCustomColors = 30

/**
 * A bare text stands for an opaque colour.
 */
type CustomColor = string | ColorOption

/** What the picker only passes on to its dropdown. */
export const colorListProps = {
  options: { type: Array as PropType<readonly string[]>, default: () => defaultColors },
  commonOptions: { type: Array as PropType<readonly string[]>, default: () => commonColors },
  customOptions: { type: Array as PropType<readonly CustomColor[]>, default: () => [] },
  /** Offers to make a colour, which is the owner's business. */
  hasCustom: { type: Boolean, default: true },
  /** Leaves out custom colours that the other lists have. */
  filterSameColor: Boolean,
  customDropdownCls: { type: String, default: '' },
}

const opaque = (color: string): ColorOption => ({ color, alpha: 1 })

/** By their texts: "#fff" and "#FFFFFF" are two entries. */
function isSame(a: ColorOption, b: Partial<ColorOption>): boolean {
  // The default `currentColor` is an empty object, whose missing fields equal no swatch, so that
  // none is active.
  return a.color === b.color && a.alpha === b.alpha
}

/** The swatches of a colour picker, which the arrow keys move through. */
export const ColorPickerDropdown = defineComponent({
  name: 'ColorPickerDropdown',
  mixins: [stringKey, iconify],
  props: {
    ...colorListProps,
    currentColor: { type: Object as PropType<Partial<ColorOption>>, default: () => ({}) },
  },
  emits: eventNames('select', 'close-dropdown', 'reset', 'show-custom'),
  // The prefix keeps the ids of two dropdowns on one page apart. An `activeIndex` of -1 means that
  // no swatch is active.
  data: () => ({ idPrefix: `option-${uuid()}-`, activeIndex: -1 }),
  computed: {
    fixedColors(): readonly ColorOption[] {
      // The common colours come first, and `renderContent` cuts the joined list by that order.
      return [...this.commonOptions, ...this.options].map(opaque)
    },
    customColors(): readonly ColorOption[] {
      // The cut comes before the filter: if 4 of the first 30 are left out, 26 are shown, and the
      // 31st doesn't move up.
      const colors = this.customOptions
        .slice(0, mostCustomColors)
        .map(color => (typeof color === 'string' ? opaque(color) : color))
      if (!this.filterSameColor) return colors
      return colors.filter(color => !this.fixedColors.some(fixed => isSame(fixed, color)))
    },
    /** All lists joined: indexes count in this one. */
    colors(): readonly ColorOption[] {
      return [...this.fixedColors, ...this.customColors]
    },
  },
  watch: {
    currentColor: {
      immediate: true,
      handler(current: Partial<ColorOption>) {
        // Gives the first match if a colour is in several lists, and -1 if it is in none.
        this.activeIndex = this.colors.findIndex(color => isSame(color, current))
      },
    },
  },
  methods: {
    updateActiveIndex(index: number): void {
      this.activeIndex = index
    },
    select(index: number): void {
      this.updateActiveIndex(index)
      // For -1 the owner gets no colour: the second argument is undefined.
      $emit(this, 'select', index, this.colors[index])
    },
    clearSelection(): void {
      this.select(-1)
    },
    arrowSelect(across: number, down: number): void {
      // In rows of 10, a step down from 4 leads to 14, even if that is in the next list. With
      // nothing active, a step to the right leads from -1 to 0, the first swatch.
      const index = this.activeIndex + across + down * rowLength
      // Steps past either end stop at the first or last swatch: up from 2 would be -8 and becomes
      // 0.
      this.select(clampValue(index, 0, this.colors.length - 1))
    },
    closeDropdown(): void {
      $emit(this, 'close-dropdown')
    },
    // Leaves `activeIndex` as it is; it follows once the owner changes `currentColor`.
    reset(): void {
      $emit(this, 'reset')
      this.closeDropdown()
    },
    // Keys that mean nothing here return early and keep their usual effect, so Tab still moves on
    // and Escape rises to the root. For those that are used, the browser's own action, such as
    // scrolling, is prevented.
    handleListKeydown(event: KeyboardEvent): void {
      const { columns, rows } = gridStep(event, this.$el)
      if (columns || rows) this.arrowSelect(columns, rows)
      else if (isEnter(event)) this.closeDropdown()
      else return
      event.preventDefault()
    },
    // Listens on the root, so that Escape also works from the buttons and from what the slots add.
    handleKeydown(event: KeyboardEvent): void {
      closeByEscape(event, this.closeDropdown)
    },
    chooseByClick(index: number): void {
      this.select(index)
      this.closeDropdown()
    },
    renderColor(color: ColorOption, index: number): VNode {
      const isActive = index === this.activeIndex
      // The id is what `aria-activedescendant` of the lists refers to; both are made of the same
      // prefix and index.
      const item = {
        id: this.idPrefix + index,
        class: ['color-item', { activated: isActive }],
        role: 'menuitem',
        'aria-label': color.color,
        'aria-selected': isActive,
        onClick: () => this.chooseByClick(index),
      }
      // Compares the hex form and not the text as given. The opacity plays no part in it.
      const cover = {
        class: ['cover', { 'has-border': toHex(color.color) === '#FFFFFF' }],
        style: { background: toPaint(color) },
      }
      return withDirectives(
        <li key={index} {...item}>
          <i class="color-block">
            <i {...cover} />
          </i>
        </li>,
        [[orliId, partId(this, `option-${color.color}`)]],
      )
    },
    /** The colours from one position of the joined list to another */
    renderList(name: string, from: number, to: number, attributes: object = {}): VNode {
      // `offset` counts within the slice, so `from` is added to get back to the joined list: with
      // 10 common colours, the first default one has index 10.
      const items = this.colors
        .slice(from, to)
        .map((color, offset) => this.renderColor(color, from + offset))
      return (
        <ul class={[`${name}-color-wrapper`, 'color-list']} {...attributes}>
          {items}
        </ul>
      )
    },
    renderCommand(name: 'reset' | 'custom', act: () => void): VNode {
      // Without its type, the button would submit a form around it.
      const button = (
        <button type="button" class={[name, 'color-picker-button']} onClick={act}>
          {this._i18n('common', name)}
        </button>
      )
      return (
        <div class={`${name}-button-wrapper`}>
          <Icon name={`color-picker-${name}`} svgIconSet="set01" type={this.iconType} />
          {withDirectives(button, [[orliId, partId(this, `${name}-btn`)]])}
        </div>
      )
    },
    renderContent() {
      const { $slots, hasCustom, activeIndex } = this
      const fixedLength = this.fixedColors.length
      const commonLength = this.commonOptions.length
      // The focus stays on the list while the arrows move the active swatch, which screen readers
      // find by its id. The custom list has no handler of its own, yet the arrows get to its
      // swatches from the other two.
      const keyboardList = {
        role: 'menu',
        tabindex: 0,
        'aria-activedescendant': activeIndex < 0 ? undefined : this.idPrefix + activeIndex,
        onKeydown: this.handleListKeydown,
      }
      // The line is drawn if any of the three has something to show below it. Custom swatches
      // don't count for it and are drawn even without `hasCustom`.
      const hasCustomPart = hasCustom || $slots['top-custom'] || $slots['bottom-custom']
      return [
        this.renderCommand('reset', this.reset),
        <hr />,
        withDirectives(this.renderList('common', 0, commonLength, keyboardList), [[autoFocus]]),
        <hr />,
        this.renderList('default', commonLength, fixedLength, keyboardList),
        hasCustomPart && <hr />,
        $slots['top-custom']?.(),
        hasCustom && this.renderCommand('custom', () => $emit(this, 'show-custom')),
        $slots['bottom-custom']?.(),
        this.customColors.length > 0 &&
          this.renderList('custom', fixedLength, this.colors.length, { role: 'menu' }),
        $slots.bottom && <hr />,
        $slots.bottom?.(),
      ]
    },
  },
  render() {
    // The style sheet gets the row length that `arrowSelect` counts with. If the two differed, a
    // step down would not land on the swatch below.
    const root = {
      class: [
        'v-color-picker-dropdown',
        // Apps know the dropdown by this class, too, wherever it opens.
        'v-select-dropdown-placement-bottomLeft',
        this.customDropdownCls,
      ],
      style: { '--row-length': rowLength },
      onKeydown: this.handleKeydown,
    }
    return withDirectives(
      <div {...root}>
        <TrapFocus>{{ default: this.renderContent }}</TrapFocus>
      </div>,
      [[orliId, partId(this, 'dropdown-menu')]],
    )
  },
})
