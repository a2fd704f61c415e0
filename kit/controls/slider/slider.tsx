import { defineComponent, nextTick, type PropType, withDirectives } from 'vue'
import { clampValue } from '#kit/core/clamp-value.ts'
import { orliId, partId } from '#kit/core/directives/orli-id.ts'
import { gridStep } from '#kit/core/dom/arrow-step.ts'
import { isRightToLeft } from '#kit/core/dom/is-right-to-left.ts'
import { isEnd, isEnter, isHome } from '#kit/core/dom/keys.ts'
import { canDrag, followDrag } from '#kit/core/dom/pointer-drag.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { tidySum } from '#kit/core/tidy-sum.ts'
import { Input } from '../text-field/text-field.tsx'
import '#kit/core/theme.css'
import './slider.css'

const limit = { type: [Number, String] as PropType<number | string>, required: true as const }

/** A number between two limits, dragged on a track or typed. */
export const Slider = defineComponent({
  name: 'Slider',
  props: {
    modelValue: { type: Number, required: true },
    min: limit,
    max: limit,
    /** A click on the track and a typed number lead to a multiple of it. Arrow keys and drags go on by it from the value. */
    step: { type: [Number, String], default: 1 },
    /** Gives the value to take in place of this one. */
    patchNum: Function as PropType<(value: number) => number>,
    /** A field for the number, perhaps with properties of its own */
    withInput: { type: [Boolean, Object] as PropType<boolean | object>, default: false },
    /** Shows the value over the thumb while it is dragged; by default where there is no field. */
    tip: { type: Boolean, default: undefined },
    disabled: Boolean,
  },
  emits: eventNames('update:model-value'),
  data() {
    return { dragging: false, fieldValue: this.modelValue as number | string }
  },
  computed: {
    low(): number {
      return Number(this.min)
    },
    high(): number {
      return Number(this.max)
    },
    shownValue(): number {
      return clampValue(Number(this.fieldValue) || 0, this.low, this.high)
    },
    hasTip(): boolean {
      return this.tip ?? !this.withInput
    },
  },
  watch: {
    modelValue(value: number) {
      this.fieldValue = value
    },
  },
  methods: {
    /** Without steps, the power of ten that is nearest to what a pixel of the track stands for. */
    stepSize(): number {
      const range = this.high - this.low
      return (
        Number(this.step) || 10 ** Math.round(Math.log10(range / this.track().offsetWidth)) || 1
      )
    },
    /** The nearest whole multiple of the step; the limits are `setValue`'s matter. */
    normalizeValue(value: number): number {
      const step = this.stepSize()
      return Math.round(value / step) * step
    },
    /** Gives the value that the owner was told, after `patchNum` and the limits. */
    setValue(reached: number): number {
      const parts = [this.modelValue, Number(this.fieldValue), this.stepSize(), this.low, this.high]
      const value = tidySum(reached, ...parts)
      const patched = this.patchNum ? this.patchNum(value) : value
      const allowed = clampValue(patched, this.low, this.high)
      $emit(this, 'update:model-value', allowed)
      return allowed
    },
    track(): HTMLElement {
      return this.$refs.track as HTMLElement
    },
    pressTrack(press: MouseEvent): void {
      if (this.disabled || !canDrag(press)) return
      // As if the thumb had been pressed, which then takes the arrow keys.
      press.preventDefault()
      ;(this.$refs.thumb as HTMLElement).focus({ preventScroll: true })
      const { left, right, width } = this.track().getBoundingClientRect()
      const distance = isRightToLeft(this.track()) ? right - press.clientX : press.clientX - left
      const value = this.normalizeValue(this.low + (distance / width) * (this.high - this.low))
      this.drag(press, this.setValue(value))
    },
    pressThumb(press: MouseEvent | TouchEvent): void {
      press.stopPropagation()
      if (!this.disabled && canDrag(press)) this.drag(press, this.modelValue)
    },
    drag(press: MouseEvent | TouchEvent, start: number): void {
      const { width } = this.track().getBoundingClientRect()
      const direction = isRightToLeft(this.track()) ? -1 : 1
      followDrag(press, {
        onMove: dx => {
          if (this.disabled) return
          this.dragging = true
          const way = ((direction * dx) / width) * (this.high - this.low)
          this.setValue(clampValue(start + this.normalizeValue(way), this.low, this.high))
        },
        onEnd: () => {
          this.dragging = false
        },
      })
    },
    handleKeydown(event: KeyboardEvent): void {
      if (this.disabled) return
      const { columns, rows } = gridStep(event, this.track())
      // Keys up and right lead to higher values, and rows count downwards.
      const steps = columns - rows
      if (steps) this.setValue(this.modelValue + steps * this.stepSize())
      else if (isHome(event)) this.setValue(this.low)
      else if (isEnd(event)) this.setValue(this.high)
      else return
      event.preventDefault()
    },
    async commitField(): Promise<void> {
      const number = this.fieldValue === '' ? Number.NaN : Number(this.fieldValue)
      // Whoever only passes through the field keeps a value that is no multiple of the step.
      const isTyped = !Number.isNaN(number) && number !== this.modelValue
      const typed = Number(this.step) === 0 ? number : this.normalizeValue(number)
      this.setValue(isTyped ? typed : this.modelValue)
      await nextTick()
      // What isn't allowed, or what the owner has refused, must not stay in the field.
      this.fieldValue = this.modelValue
    },
    renderField() {
      const { min, max } = this
      const step = Number(this.step) || 'any'
      const settings = {
        type: 'number',
        selectOnFocus: true,
        inputAttrs: { step, min, max, 'aria-label': this.$attrs['aria-label'] },
        disabled: this.disabled,
        ...(typeof this.withInput === 'object' && this.withInput),
      }
      const suffix = this.$slots['input-suffix']
      return (
        <Input
          class="slider-input"
          orliId={partId(this, 'input')}
          fitContainer={false}
          {...settings}
          modelValue={this.fieldValue}
          {...{
            'onUpdate:modelValue': (value: string | number) => {
              this.fieldValue = value
            },
          }}
          onKeydown={event => {
            if (isEnter(event)) this.commitField()
          }}
          onBlur={this.commitField}
        >
          {suffix ? { suffix: () => suffix({ value: this.modelValue }) } : {}}
        </Input>
      )
    },
  },
  render() {
    const { $slots, low, high, shownValue, modelValue: value, disabled } = this
    const thumb = {
      class: 'v-slider-thumb',
      role: 'slider',
      tabindex: disabled ? -1 : 0,
      'aria-label': this.$attrs['aria-label'] as string | undefined,
      'aria-valuemin': low,
      'aria-valuemax': high,
      'aria-valuenow': shownValue,
      'aria-disabled': disabled,
      onMousedown: this.pressThumb,
      onTouchstart: this.pressThumb,
      onKeydown: this.handleKeydown,
    }
    const track = { class: 'v-slider-line', onMousedown: this.pressTrack }
    const root = (
      <div
        class={[
          'v-slider',
          {
            'has-tip': this.hasTip,
            'v-slider-disabled': disabled,
            'v-slider-dragging': this.dragging,
          },
        ]}
        style={{
          '--value': `"${shownValue}"`,
          '--percent': `${high > low ? ((shownValue - low) / (high - low)) * 100 : 0}%`,
        }}
      >
        {$slots.prefix && (
          <div class="v-slider-prefix-labels v-slider-labels">{$slots.prefix({ value })}</div>
        )}
        <div class="v-slider-line-wrapper">
          <div ref="track" {...track}>
            <div ref="thumb" {...thumb} />
          </div>
          {$slots.marked?.({ value })}
        </div>
        {(this.withInput || $slots.suffix) && (
          <div class="v-slider-suffix-labels v-slider-labels">
            {$slots.suffix?.({ value })}
            {this.withInput && this.renderField()}
          </div>
        )}
      </div>
    )
    return withDirectives(root, [[orliId]])
  },
})
