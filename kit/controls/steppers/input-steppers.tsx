import { defineComponent, type PropType, type VNode, withDirectives } from 'vue'
import { clampValue } from '#kit/core/clamp-value.ts'
import { clickoutside } from '#kit/core/directives/clickoutside.ts'
import { closeByEscape } from '#kit/core/dom/close-by-escape.ts'
import { isDownArrow, isEnter, isUpArrow } from '#kit/core/dom/keys.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { formComponentMixin } from '#kit/core/field/form-component-mixin.ts'
import { freshElementId } from '#kit/core/fresh-id.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import {
  vIconInputSteppersDown,
  vIconInputSteppersUp,
  vIconMinusS,
  vIconPlusS,
} from '#kit/core/icon/icon-registry.ts'
import { iconify } from '#kit/core/icon/iconify.ts'
import { Menu } from '#kit/core/menu/menu.tsx'
import { MenuItem } from '#kit/core/menu/menu-item.tsx'
import { hasPopupContainer } from '#kit/core/popup/popup-container.ts'
import { Portal } from '#kit/core/popup/portal.tsx'
import { tidySum } from '#kit/core/tidy-sum.ts'
import { pressing } from './pressing.ts'
import '#kit/core/theme.css'
import './input-steppers.css'

registerIcon('input-steppers-plus', vIconPlusS)
registerIcon('input-steppers-minus', vIconMinusS)
registerIcon('input-steppers-up', vIconInputSteppersUp)
registerIcon('input-steppers-down', vIconInputSteppersDown)

interface PresetValue {
  readonly value: number
  readonly title: string
}

type Direction = 'plus' | 'minus'

/** A number that is typed, stepped by buttons and arrow keys, or taken from a menu. */
export const InputSteppers = defineComponent({
  name: 'InputSteppers',
  mixins: [hasPopupContainer, formComponentMixin, iconify],
  props: {
    /** Of the browser's own element */
    id: { type: String, default: freshElementId },
    /** Buttons on either side of the number, or two small ones at its end */
    controlsType: { type: String as PropType<'right-left' | 'up-down'>, default: 'right-left' },
    /** px */
    width: { type: Number, default: 120 },
    hasDivider: { type: Boolean, default: true },
    /** Null while there is no number: the field is empty, and steps begin at 0. */
    modelValue: { type: Number as PropType<number | null>, default: 0 },
    min: { type: [Number, String], default: Number.MIN_SAFE_INTEGER },
    max: { type: [Number, String], default: Number.MAX_SAFE_INTEGER },
    step: { type: [Number, String], default: 1 },
    menu: { type: Array as PropType<readonly PresetValue[]>, default: () => [] },
    disabled: Boolean,
    selectOnFocus: { type: Boolean, default: true },
    /** Gives the value to take in place of this one, or false to keep the current one. */
    patchNum: Function as PropType<(value: number) => number | false>,
  },
  emits: eventNames('update:model-value'),
  data: () => ({
    showMenu: false,
    /** The field holds what the person has typed, not the value. */
    isTyped: false,
  }),
  computed: {
    isMenuShown(): boolean {
      return this.showMenu && this.menu.length > 0
    },
    isPlusDisabled(): boolean {
      return this.disabled || (this.modelValue ?? 0) >= Number(this.max)
    },
    isMinusDisabled(): boolean {
      return this.disabled || (this.modelValue ?? 0) <= Number(this.min)
    },
  },
  watch: {
    disabled: 'closeMenu',
  },
  methods: {
    field(): HTMLInputElement {
      return this.$refs.field as HTMLInputElement
    },
    /**
     * Takes a number that was typed or stepped to, after `patchNum`. For anything else the value stays, as
     * far as `patchNum` leaves it.
     */
    applyValue(candidate: unknown): void {
      const isNumber = typeof candidate === 'number' && !Number.isNaN(candidate)
      const value = isNumber ? candidate : this.modelValue
      const patched = this.patchNum && value !== null ? this.patchNum(value) : value
      const wanted = patched === false ? this.modelValue : patched
      if (wanted === null) this.showInField('')
      else this.setValue(wanted)
    },
    /** An owner that keeps its old value causes no rendering, and the typed text would stay. */
    showInField(text: string): void {
      this.field().value = text
      this.isTyped = false
    },
    setValue(value: number): void {
      const allowed = clampValue(value, Number(this.min), Number(this.max))
      this.showInField(String(allowed))
      if (allowed !== this.modelValue) $emit(this, 'update:model-value', allowed)
    },
    /** As `setValue`, for what is chosen from the menu. Apps know both. */
    selectValue(value: number): void {
      this.setValue(value)
    },
    choosePreset(value: number): void {
      this.selectValue(value)
      // From the menu, which the pointer had given the focus, back to where the arrow keys step.
      this.field().focus()
      this.closeMenu()
    },
    onPlus(): boolean {
      return this.takeStep(Number(this.step))
    },
    onMinus(): boolean {
      return this.takeStep(-Number(this.step))
    },
    /** Steps from the typed number, if there is one. False where there is no step to take. */
    takeStep(step: number): boolean {
      this.closeMenu()
      const typed = this.currentNumber()
      const start = (Number.isNaN(typed) ? this.modelValue : typed) ?? 0
      const isAtLimit = step < 0 ? start <= Number(this.min) : start >= Number(this.max)
      if (this.disabled || isAtLimit) return false
      this.applyValue(tidySum(start + step, start, step))
      return true
    },
    /**
     * The number that is typed, NaN for an empty text. If none is, the value, even where the field still
     * shows a number that the owner has refused.
     */
    currentNumber(): number | null {
      return this.isTyped ? Number.parseFloat(this.field().value) : this.modelValue
    },
    applyText(): void {
      this.applyValue(this.currentNumber())
    },
    closeMenu(): void {
      this.showMenu = false
    },
    handleKeydown(event: KeyboardEvent): void {
      if (this.isMenuShown && closeByEscape(event, this.closeMenu)) return
      this.closeMenu()
      if (isEnter(event)) this.applyText()
      if (!isUpArrow(event) && !isDownArrow(event)) return
      event.preventDefault()
      if (isUpArrow(event)) this.onPlus()
      else this.onMinus()
    },
    handleBlur(): void {
      // The browser also takes the focus from an element that is being removed.
      if (this.$refs.field) this.applyText()
    },
    handleFocus(): void {
      this.showMenu = true
      if (this.selectOnFocus) this.field().select()
    },
    renderButton(direction: Direction, icon: string): VNode {
      const isPlus = direction === 'plus'
      const button = (
        <Icon
          name={icon}
          class="input-steppers-icon"
          svgIconSet="set13"
          type={this.iconType}
          disabled={isPlus ? this.isPlusDisabled : this.isMinusDisabled}
        />
      )
      return withDirectives(button, [[pressing, isPlus ? this.onPlus : this.onMinus]])
    },
    renderSideButton(direction: Direction): VNode {
      const button = this.renderButton(direction, `input-steppers-${direction}`)
      const divider = this.hasDivider && <div class={['stepper-border', `border-${direction}`]} />
      return (
        <div class={`border-${direction}-wrapper`}>
          {direction === 'minus' ? [button, divider] : [divider, button]}
        </div>
      )
    },
    renderSmallButtons(): VNode {
      // Of background icons there are only those of the side buttons.
      const [up, down] = this.useSvgIcon ? ['up', 'down'] : ['plus', 'minus']
      return (
        <div class="up-down-wrapper">
          <div class="stepper-border" />
          <div class="up-down-icon-wrapper">
            {this.renderButton('plus', `input-steppers-${up}`)}
            {this.renderButton('minus', `input-steppers-${down}`)}
          </div>
        </div>
      )
    },
    renderMenu(): VNode {
      const entries = () =>
        this.menu.map(({ value, title }) => (
          <MenuItem
            key={value}
            type="select"
            title={title}
            selected={value === this.modelValue}
            closeOnSelect
            onClick={() => this.choosePreset(value)}
          />
        ))
      const menu = () => (
        <Menu
          width={this.width}
          autoFocus={false}
          emitEventOnly
          focusTriggerWhenClosed={false}
          triggerAction={{ closeDropdown: this.closeMenu }}
        >
          {{ default: entries }}
        </Menu>
      )
      return (
        <Portal
          mountTo={this.getContainerEl()}
          anchor={this.$el}
          alignment={this.innerAlignment}
          acquireZIndex
        >
          {{ default: menu }}
        </Portal>
      )
    },
  },
  render() {
    const { controlsType, hasDivider, disabled, showMenu, width } = this
    const hasSideButtons = controlsType === 'right-left'
    const field = (
      <input
        ref="field"
        id={this.id}
        type="number"
        class="number"
        value={this.isTyped ? this.field().value : this.modelValue}
        disabled={disabled}
        min={this.min}
        max={this.max}
        step={this.step}
        aria-label={this.$attrs['aria-label'] as string | undefined}
        onInput={() => {
          this.isTyped = true
        }}
        onKeydown={this.handleKeydown}
        onFocus={this.handleFocus}
        onBlur={this.handleBlur}
      />
    )
    const root = (
      <div
        class={[
          'v-input-steppers-wrapper',
          controlsType,
          { 'has-divider': hasDivider, disabled, 'show-menu': showMenu },
        ]}
        style={{ width: `${width}px` }}
      >
        {hasSideButtons && this.renderSideButton('minus')}
        {field}
        {hasSideButtons ? this.renderSideButton('plus') : this.renderSmallButtons()}
        {this.isMenuShown && this.renderMenu()}
      </div>
    )
    return withDirectives(root, [[clickoutside, this.closeMenu, undefined, { children: true }]])
  },
})
