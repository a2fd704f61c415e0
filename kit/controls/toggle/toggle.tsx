/*
 * Draws a switch that keeps no state of its own: it emits the value it would take, and turns when
 * the owner passes that back as `modelValue`. Clicks, Enter, Space and presses on the label all
 * lead to `change`, which asks `isAllowed` before it emits.
 */
import { defineComponent, type PropType } from 'vue'
import { consoleError } from '#kit/core/console.ts'
import { isEnter, isSpace } from '#kit/core/dom/keys.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { formComponentMixin } from '#kit/core/field/form-component-mixin.ts'
import { SpinIcon } from '#kit/services/spin/spin-icon.tsx'
import '#kit/core/theme.css'
import './toggle.css'

/** A switch that is on or off. */
export const Toggle = defineComponent({
  name: 'Toggle',
  mixins: [formComponentMixin],
  props: {
    modelValue: Boolean,
    /** Shows that a change is under way, and refuses others. */
    loading: Boolean,
    disabled: Boolean,
    /** Asked before each change, which false refuses. A click that comes before the answer asks again. */
    onBeforeChange: Function as PropType<() => unknown>,
  },
  emits: eventNames('update:model-value'),
  methods: {
    async change(value: boolean): Promise<void> {
      // Looked at before the owner is asked, not again after the answer. Two quick clicks on a
      // switch that is off both ask for true, as `modelValue` hasn't changed in between.
      if (this.disabled || this.loading || value === this.modelValue) return
      if (await this.isAllowed()) $emit(this, 'update:model-value', value)
    },
    async isAllowed(): Promise<boolean> {
      try {
        // Only false itself refuses. Without a function, or with one that returns nothing, the
        // result is undefined and the change goes on. Thrown errors and rejected promises both end
        // in the catch.
        return (await this.onBeforeChange?.()) !== false
      } catch (error) {
        consoleError('the switch stays as it is, because onBeforeChange failed', this, error)
        return false
      }
    },
    handleKeydown(event: KeyboardEvent): void {
      if (!isEnter(event) && !isSpace(event)) return
      // The space bar would scroll the page as well.
      event.preventDefault()
      void this.change(!this.modelValue)
    },
    // The root is a `div`, which a browser's label neither focuses nor presses, so both are done
    // here.
    onLabelClick(): void {
      ;(this.$el as HTMLElement).focus()
      void this.change(!this.modelValue)
    },
    handleClick(event: MouseEvent): void {
      event.preventDefault()
      void this.change(!this.modelValue)
    },
  },
  render() {
    const { modelValue, loading, disabled, $slots } = this
    const slotProps = { disabled, value: modelValue, loading }
    // `aria-labelledby` would win over an `aria-label`, so it is set only where the owner gave no
    // such label.
    const root = {
      class: [
        'v-toggle',
        {
          'v-toggle--on': modelValue,
          'v-toggle--disabled': disabled,
          'v-toggle--loading': loading,
        },
      ],
      role: 'switch',
      tabindex: disabled ? -1 : 0,
      'aria-checked': modelValue,
      'aria-labelledby': (!this.$attrs['aria-label'] && this.labelledBy) || undefined,
      'aria-disabled': disabled,
      'aria-busy': loading || undefined,
      onClick: this.handleClick,
      onKeydown: this.handleKeydown,
    }
    return (
      <div {...root}>
        {$slots.prefix && <span class="v-toggle__prefix">{$slots.prefix(slotProps)}</span>}
        {loading ? (
          <span class="v-toggle__loading">
            <SpinIcon />
          </span>
        ) : (
          <span class="v-toggle__track">
            <span class="v-toggle__indicator" />
          </span>
        )}
        {$slots.suffix && <span class="v-toggle__suffix">{$slots.suffix(slotProps)}</span>}
      </div>
    )
  },
})
