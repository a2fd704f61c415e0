import { defineComponent, type PropType } from 'vue'
import { clampValue } from '#kit/core/clamp-value.ts'
import { isBackspace, isDelete, isLeftArrow, isRightArrow } from '#kit/core/dom/keys.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { formComponentMixin } from '#kit/core/field/form-component-mixin.ts'
import '#kit/core/theme.css'
import './otp-input.css'

const isDigits = (text: string) => /^\d+$/.test(text)

/** A code that was sent to the person, one digit a cell. */
export const OtpInput = defineComponent({
  name: 'OtpInput',
  mixins: [formComponentMixin],
  props: {
    length: { type: Number, default: 6 },
    modelValue: { type: String as PropType<string | null>, default: '' },
    invalid: Boolean,
    /** A text before the cells */
    prefix: { type: [String, Boolean] as PropType<string | false>, default: false },
  },
  emits: eventNames('update:model-value', 'finish'),
  data: () => ({
    /** One digit each, or none */
    cells: [] as string[],
  }),
  watch: {
    modelValue: {
      immediate: true,
      handler(value: string | null) {
        const code = value ?? ''
        const empty = Array.from({ length: Math.max(0, this.length - code.length) }, () => '')
        this.cells = [...code, ...empty]
        if (code.length === this.length) $emit(this, 'finish', code)
      },
    },
  },
  methods: {
    focusCell(index: number): void {
      const cells = (this.$refs.content as HTMLElement).children
      const cell = cells[clampValue(index, 0, this.length - 1)]
      // Not in the next frame: the next digit may be typed before it.
      if (cell instanceof HTMLElement) cell.focus()
    },
    /** From a cell on; what has no room behind it is left out. */
    writeCells(index: number, texts: readonly string[]): void {
      const fitting = texts.slice(0, this.length - index)
      for (const [offset, text] of fitting.entries()) this.cells[index + offset] = text
      $emit(this, 'update:model-value', this.cells.join(''))
    },
    handleInput(index: number, event: Event): void {
      const input = event.target as HTMLInputElement
      if (input.value === '') {
        // On-screen keyboards delete without saying which key it was.
        this.writeCells(index, [''])
        return
      }
      if (!isDigits(input.value)) {
        input.value = this.cells[index] ?? ''
        return
      }
      const digits = [...input.value]
      // A phone fills the whole code into one cell: it replaces what has been typed.
      const target = digits.length >= this.length ? 0 : this.placeFor(index)
      this.writeCells(target, digits)
      input.value = this.cells[index] ?? ''
      this.focusCell(target + digits.length)
    },
    /** Where digits go that are typed or pasted into a cell: a code has no gaps, so an empty cell before it comes first. */
    placeFor(index: number): number {
      const firstEmpty = this.cells.indexOf('')
      return firstEmpty >= 0 && firstEmpty < index ? firstEmpty : index
    },
    handlePaste(index: number, event: ClipboardEvent): void {
      event.preventDefault()
      // Codes are written in groups, as "123 456" or "123-456".
      const text = (event.clipboardData?.getData('text') ?? '').replace(/[\s-]/g, '')
      if (!isDigits(text)) return
      const target = this.placeFor(index)
      this.writeCells(target, [...text])
      this.focusCell(target + text.length)
    },
    handleKeydown(index: number, event: KeyboardEvent): void {
      if (isBackspace(event) || isDelete(event)) {
        this.writeCells(index, [''])
        this.focusCell(isBackspace(event) ? index - 1 : index)
      } else if (isLeftArrow(event)) {
        this.focusCell(index - 1)
      } else if (isRightArrow(event)) {
        this.focusCell(index + 1)
      } else {
        return
      }
      event.preventDefault()
    },
    renderCell(index: number) {
      return (
        <input
          key={index}
          class="otp-input-item"
          type="text"
          inputmode="numeric"
          autocomplete="one-time-code"
          maxlength="1"
          aria-label={`${index + 1} / ${this.length}`}
          aria-invalid={this.invalid}
          value={this.cells[index]}
          onInput={event => this.handleInput(index, event)}
          onPaste={event => this.handlePaste(index, event)}
          onKeydown={event => this.handleKeydown(index, event)}
          onFocus={event => (event.target as HTMLInputElement).select()}
        />
      )
    },
  },
  render() {
    return (
      <div class={['otp-input', { invalid: this.invalid }]}>
        {this.prefix !== false && (
          <span class="otp-prefix">{this.$slots.prefix?.() ?? this.prefix}</span>
        )}
        {/* Digits are read from the left in every language. */}
        <div ref="content" class="input-content" dir="ltr">
          {Array.from({ length: this.length }, (_, index) => this.renderCell(index))}
        </div>
      </div>
    )
  },
})
