/*
 * Draws a button that shows the current year or month and, while open, a menu of entries in a
 * portal anchored to that button. It holds no state of its own: whether it is open, and which
 * entry is current, come in as props, and clicks go out as events that the parent has to answer
 * with new props. The element behind the button ref ties the parts together, as anchor, as focus
 * target and as argument of the click-outside directive.
 */
import { defineComponent, type PropType, withDirectives } from 'vue'
import { clickoutside } from '#kit/core/directives/clickoutside.ts'
import { clickByKey } from '#kit/core/dom/click-by-key.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import { vIconTriangleDown } from '#kit/core/icon/icon-registry.ts'
import { Menu } from '#kit/core/menu/menu.tsx'
import { MenuItem } from '#kit/core/menu/menu-item.tsx'
import { hasPopupContainer } from '#kit/core/popup/popup-container.ts'
import { Portal } from '#kit/core/popup/portal.tsx'

registerIcon('date-picker-down', vIconTriangleDown)

interface Period {
  readonly value: number
  readonly text: string
  /** The entry's "orli-id" */
  readonly id: number
}

/** px; six entries, and most of the next one, which tells that the list goes on */
const listHeight = 212

/** The year or the month of a calendar: a button with the list to choose from. */
export const PeriodList = defineComponent({
  name: 'DatePickerPeriodList',
  mixins: [hasPopupContainer],
  props: {
    kind: { type: String as PropType<'year' | 'month'>, required: true },
    entries: { type: Array as PropType<readonly Period[]>, required: true },
    current: { type: Number, required: true },
    isOpen: Boolean,
    icon: { type: Object, required: true },
    orliId: String,
  },
  emits: {
    // Carries the state that is asked for, not one already reached: nothing opens or closes until
    // the parent changes isOpen.
    toggle: (_isOpen: boolean) => true,
    choose: (_value: number) => true,
  },
  methods: {
    // The ref is filled once the button is mounted, so this has an element only in renders after
    // the first one.
    button(): HTMLElement {
      return this.$refs.button as HTMLElement
    },
    close(): void {
      this.$emit('toggle', false)
    },
    renderList() {
      // Is -1 when no entry has the current value; the menu then gets true for its focus instead
      // of an index.
      const currentIndex = this.entries.findIndex(({ value }) => value === this.current)
      const trigger = { closeDropdown: this.close, focusTrigger: () => this.button().focus() }
      const items = () =>
        this.entries.map(({ value, text, id }) => (
          <MenuItem
            key={value}
            title={text}
            orliId={String(id)}
            onClick={() => this.$emit('choose', value)}
          />
        ))
      const menu = () =>
        withDirectives(
          <Menu
            class={['v-dt-inner-panel', `${this.kind}-panel`]}
            useScrollbar
            height={listHeight}
            width="auto"
            closeOnSelect
            autoFocus={currentIndex < 0 ? true : currentIndex}
            triggerAction={trigger}
            orliId={this.orliId}
          >
            {{ default: items }}
          </Menu>,
          [[clickoutside, this.close, this.button()]],
        )
      return (
        <Portal
          mountTo={this.getContainerEl()}
          anchor={this.button()}
          alignment="tl->bl"
          acquireZIndex
        >
          {{ default: menu }}
        </Portal>
      )
    },
  },
  render() {
    const { kind, isOpen } = this
    const toggle = () => this.$emit('toggle', !isOpen)
    const button = {
      class: [`v-dt-${kind}-picker`, { expanded: isOpen }],
      role: 'button',
      tabindex: 0,
      'aria-haspopup': 'listbox' as const,
      'aria-expanded': isOpen,
      onClick: toggle,
      onKeydown: clickByKey,
    }
    // A current value outside the entries still shows, as its bare number: 1890 reads "1890" in a
    // list that starts at 1900.
    const text = this.entries.find(({ value }) => value === this.current)?.text ?? this.current
    return (
      <div ref="button" {...button}>
        {text} <Icon name="date-picker-down" {...this.icon} />
        {isOpen && this.renderList()}
      </div>
    )
  },
})
