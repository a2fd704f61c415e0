/*
 * Shows a date as text in a field and opens a calendar menu for it in a portal. The owner keeps
 * the date in `modelValue`; `label` holds the text in the field, and `show` decides whether the
 * menu is rendered. Typing changes `label` but not the date: the text is read and emitted when the
 * focus leaves both field and menu. A pick in the menu goes straight on to the owner, whose new
 * date then rewrites `label`. Opening moves the focus into the calendar, and closing gives it back
 * to the field.
 */
import { defineComponent, nextTick, withDirectives } from 'vue'
import { consoleError } from '#kit/core/console.ts'
import { clickoutside } from '#kit/core/directives/clickoutside.ts'
import { orliId, partId } from '#kit/core/directives/orli-id.ts'
import { closeByEscape } from '#kit/core/dom/close-by-escape.ts'
import { getFocusElement } from '#kit/core/dom/elements.ts'
import { isDownArrow } from '#kit/core/dom/keys.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { formComponentMixin, type ValidateByField } from '#kit/core/field/form-component-mixin.ts'
import { freshElementId } from '#kit/core/fresh-id.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import { vIconCalendar } from '#kit/core/icon/icon-registry.ts'
import { iconify } from '#kit/core/icon/iconify.ts'
import { olderAlignmentProps, withOlderAlignment } from '#kit/core/popup/older-alignment.ts'
import { hasPopupContainer } from '#kit/core/popup/popup-container.ts'
import { Portal } from '#kit/core/popup/portal.tsx'
import { handsItselfOut, provide } from '#kit/core/provide.ts'
import { AsyncValidatorError } from '#kit/forms/form/async-validator-error.ts'
import { DatePickerMenu } from './date-picker-menu.tsx'
import { calendarProps } from './date-picker-menu-props.ts'
import { writtenDate } from './written-date.ts'
import '../select/select.css'
import './date-picker.css'

registerIcon('date-picker-calendar', vIconCalendar)

/** A date that is picked in a calendar or, if its owner lets it, typed. */
export const DatePicker = defineComponent({
  name: 'DatePicker',
  mixins: [writtenDate, iconify, formComponentMixin, hasPopupContainer, provide('date-picker')],
  props: {
    /** Of the browser's own element */
    id: { type: String, default: freshElementId },
    placeholder: { type: String, default: '' },
    disabled: Boolean,
    editable: Boolean,
    name: String,
    ...olderAlignmentProps,
  },
  emits: eventNames(
    'update:model-value',
    'change',
    'select-date',
    'text-changed',
    'menu-shown',
    'menu-hidden',
  ),
  data() {
    return {
      show: false,
      isFocused: false,
      label: '',
      /** The form item has the field itself check what is typed. */
      validateByField: { event: 'text-changed' } as ValidateByField,
    }
  },
  watch: {
    disabled: 'closeDialog',
    valueText: { immediate: true, handler: 'updateLabel' },
    show: {
      // Owners are told at the start, too, that the menu is hidden.
      immediate: true,
      // In the immediate first run nothing is mounted yet, so `input()` gives undefined and the
      // field doesn't grab the focus when it appears.
      async handler(isShown: boolean) {
        $emit(this, isShown ? 'menu-shown' : 'menu-hidden')
        if (!isShown) {
          this.input()?.focus()
          return
        }
        // The watcher runs before the render that `show` causes, so the menu's ref is filled only
        // after a tick. If there is no menu by then, `?.` skips the focus.
        await nextTick()
        this.menu()?.focusDatePickerTable()
      },
    },
  },
  mounted() {
    if (!this.editable || !this.showTime) return
    consoleError(
      'Cannot set `editable` with `showTime` together, this is violate ux guideline',
      this,
    )
  },
  methods: {
    // Undefined before mounting and where the `input` slot draws the field instead, so callers
    // must allow for its absence.
    input(): HTMLInputElement | undefined {
      return this.$refs.input as HTMLInputElement | undefined
    },
    menu(): InstanceType<typeof DatePickerMenu> | undefined {
      return this.$refs.menu as InstanceType<typeof DatePickerMenu> | undefined
    },
    ...handsItselfOut,
    /** The menu, which stands elsewhere on the page, for owners that ask what counts as inside the field */
    getExtraElements(): unknown {
      return this.menu()
    },
    openDialog(): void {
      this.show = true
    },
    closeDialog(): void {
      this.show = false
    },
    toggleDialog(): void {
      if (!this.disabled) this.show = !this.show
    },
    selectInput(): void {
      this.input()?.select()
    },
    updateLabel(): void {
      this.label = this.valueText
    },
    // Keeps the text as a draft in `label`; `onBlur` reads it as a date once it is finished.
    handleInput(event: Event): void {
      this.label = (event.target as HTMLInputElement).value
      this.closeDialog()
      $emit(this, 'text-changed', event)
    },
    handleKeyup(event: KeyboardEvent): void {
      if (!isDownArrow(event)) return
      event.preventDefault()
      this.toggleDialog()
    },
    handleMenuKeydown(event: KeyboardEvent): void {
      closeByEscape(event, this.closeDialog)
    },
    // Does nothing while the focus only moves between field and menu. The menu needs a test of its
    // own because the portal can put it outside `$el`.
    async onBlur(event: FocusEvent): Promise<void> {
      this.isFocused = false
      const other = getFocusElement(event)
      const menu: unknown = this.menu()?.$el
      const isInside = this.$el.contains(other) || (menu instanceof Node && menu.contains(other))
      if (isInside || !this.input()) return
      // Read back from its text, an untouched value would lose what the format doesn't show.
      const isUntouched = this.label === this.valueText
      // With a format that shows only the day, 7 March 2024 15:05 stands as "03/07/2024", and
      // reading that would give midnight; so an untouched date is emitted as it is. A null becomes
      // undefined, the same "no date" that `readLabel` gives.
      const value = isUntouched ? (this.modelValue ?? undefined) : this.readLabel()
      // Compared with false exactly: undefined, from an emptied field, must go on and clear the
      // date. An unreadable text stays in the field, and the date stays as it was.
      if (value === false) return
      $emit(this, 'update:model-value', value)
      $emit(this, 'change', value)
      // The owner's answer arrives in `modelValue` only after a tick. If the date equals the old
      // one, `valueText` doesn't change and its watcher stays silent, so the label has to be
      // rewritten from here.
      await nextTick()
      // The same date may have been typed in another way, such as "3/7/2024": it is written in full again.
      if (this.modelValue?.getTime() === value?.getTime()) this.updateLabel()
    },
    /** No date for an empty text, false for one that can't be read */
    readLabel(): Date | undefined | false {
      return this.label === '' ? undefined : this.parseString(this.label)
    },
    // Judges the text now in the element, or `label` where the slot has replaced the field. A
    // problem is thrown, not returned.
    validate(): void {
      const problem = this.findProblem(this.input()?.value ?? this.label)
      if (problem) throw new AsyncValidatorError([{ message: problem }])
    },
    renderField() {
      const field = (
        <input
          ref="input"
          id={this.id}
          class="v-select2-input select-input v-dt-input"
          name={this.name}
          value={this.label}
          placeholder={this.placeholder}
          disabled={this.disabled}
          readonly={!this.editable}
          aria-haspopup="dialog"
          aria-label={this.$attrs['aria-label'] as string | undefined}
          onInput={this.handleInput}
          onKeyup={this.handleKeyup}
          onClick={() => {
            // In an editable field a click is for placing the caret; there the icon and the down
            // arrow open the menu.
            if (!this.editable) this.toggleDialog()
          }}
          onFocus={() => {
            this.isFocused = true
          }}
          onBlur={this.onBlur}
        />
      )
      const icon = {
        name: 'date-picker-calendar',
        class: 'v-dt-dropdown-icon v-select2-dropdown-icon',
        svgIconSet: 'set12',
        type: this.iconType,
        disabled: this.disabled,
        onClick: this.toggleDialog,
      }
      return [
        withDirectives(field, [[orliId]]),
        <div class="suffix-wrapper">
          <Icon {...icon} />
        </div>,
      ]
    },
    renderMenu() {
      // Takes the props that the calendar knows from the picker's own. One that the picker doesn't
      // declare comes out undefined, and Vue then uses the menu's default.
      const passedOn = Object.fromEntries(
        Object.keys(calendarProps).map(name => [name, Reflect.get(this.$props, name)]),
      )
      // `passedOn` comes first so that the entries below win over it. With `closeOnSelect` unset
      // and `showTime` on, the menu gets false and stays open for choosing the time.
      const menu = {
        ...passedOn,
        modelValue: this.modelValue,
        timeChecked: this.timeChecked,
        minTime: this.innerMinTime,
        maxTime: this.innerMaxTime,
        closeOnSelect: this.closeOnSelect ?? !this.showTime,
        popupContainer: this.popupContainer,
        useAdaptiveContainer: this.useAdaptiveContainer,
        orliId: partId(this, 'menu'),
        onKeydown: this.handleMenuKeydown,
        // What the menu tells is for the template's listeners alone: handlers subscribed by `$on` don't get it.
        'onUpdate:modelValue': (date: unknown) => this.$.emit('update:model-value', date),
        'onUpdate:timeChecked': (checked: boolean) => {
          // Kept here because the menu is unmounted at each closing; the next one gets it back
          // through `timeChecked`.
          this.timeChecked = checked
        },
        'onUpdate:isOpen': (isOpen: boolean) => {
          this.show = isOpen
        },
        onChange: (date: unknown) => this.$.emit('change', date),
        onSelectDate: (date: unknown) => this.$.emit('select-date', date),
      }
      return (
        <Portal
          mountTo={this.getContainerEl()}
          anchor={this.$el}
          alignment={withOlderAlignment(this.innerAlignment, this)}
          acquireZIndex
        >
          {{ default: () => <DatePickerMenu ref="menu" {...menu} /> }}
        </Portal>
      )
    },
  },
  render() {
    const { $slots, disabled, isFocused, show, label, toggleDialog } = this
    const states = { disabled, focused: isFocused, pressed: show, 'with-time': this.showTime }
    const classes = $slots.input ? 'v-dt-picker' : ['v-dt-picker v-select2-wrapper', states]
    return withDirectives(
      <div class={classes}>
        <div class="input-wrapper">
          {$slots.input?.({ label, toggleDialog }) ?? this.renderField()}
        </div>
        {show && this.renderMenu()}
      </div>,
      [[clickoutside, this.closeDialog, undefined, { children: true }]],
    )
  },
})
