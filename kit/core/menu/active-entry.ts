import { defineComponent, nextTick } from 'vue'
import { focusWithoutScroll } from '../dom/elements.ts'
import { scrollTo } from '../dom/scrolling.ts'
import { eventNames } from '../events/event-names.ts'
import { $on } from '../events/registry.ts'
import { obtainFocusableElements } from '../focus/focusable.ts'
import { removeItems } from '../remove-items.ts'
import { elementOf } from '../render/element-of.ts'
import type { MenuEntry } from './menu-protocol.ts'

/**
 * The entries of a menu, which report themselves by events, and the one of them that is active: it has the focus,
 * and is what keys act on.
 */
export const activeEntry = defineComponent({
  props: {
    /** False only hides the menu. */
    isOpen: { type: Boolean, default: true },
    /** What is active on opening. True: the first entry that can be; a number: the entry at that index. */
    autoFocus: { type: [Boolean, Number], default: true },
  },
  emits: eventNames('item-created', 'item-removed', 'item-hover', 'item-hover-out'),
  data: () => ({
    /** Of the active entry; -1 for none. */
    activeIndex: 0,
    /** In the order in which they were created, which is that of the keyboard. */
    items: [] as MenuEntry[],
    /** Some entry has an icon, so the others leave room for one. */
    showIcon: false,
  }),
  computed: {
    isActiveItemDisabled(): boolean {
      return this.items[this.activeIndex]?.activatable === false
    },
  },
  watch: {
    isActiveItemDisabled: {
      // Drawn as disabled, the entry loses the focus, and with it the menu its keys.
      flush: 'sync',
      handler(isDisabled: boolean) {
        const item = this.items[this.activeIndex]
        if (isDisabled && item && hasFocus(item)) void this.passFocusFrom(this.activeIndex)
      },
    },
    isOpen: {
      immediate: true,
      handler(isOpen: boolean) {
        if (isOpen) void this.activateOnOpening()
      },
    },
  },
  created() {
    $on(this, 'item-created', this.onItemCreated)
    $on(this, 'item-removed', this.onItemRemoved)
    $on(this, 'item-hover', (item: MenuEntry) => this.activeItemByIndex(this.items.indexOf(item)))
    $on(this, 'item-hover-out', this.onItemHoverOut)
  },
  methods: {
    onItemCreated(item: MenuEntry): void {
      this.items.push(item)
      if (item.icon || item.type === 'checkbox' || item.type === 'select') this.showIcon = true
    },
    onItemRemoved(item: MenuEntry): void {
      const index = this.items.indexOf(item)
      const hadFocus = hasFocus(item)
      if (index >= 0 && index < this.activeIndex) this.activeIndex -= 1
      removeItems(this.items, item)
      if (hadFocus) void this.passFocusFrom(index)
    },
    /**
     * Focuses the first entry at or after this position that can be active, or else the last one before
     * it. The entry that had the focus was removed or disabled.
     */
    async passFocusFrom(index: number): Promise<void> {
      await nextTick()
      // The whole menu may have gone.
      if (!this.$el.isConnected || this.activateNextFrom(index, 1)) return
      this.activateNextFrom(index - 1, -1)
    },
    onItemHoverOut(item: MenuEntry): void {
      item.deactivate()
      this.activeIndex = -1
    },

    /** Activates the entry. Apps call this method and the next ones by these names. */
    activeItemByIndex(index = -1): void {
      const item = this.items[index]
      if (!item) return
      const last = this.items[this.activeIndex]
      // Set before the entry takes the focus: `onFocusin` compares with it.
      this.activeIndex = index
      last?.deactivate()
      item.activate()
    },
    tryActiveFirstItem(): void {
      this.activateNextFrom(0, 1)
    },
    activeNextItem(): void {
      this.activateNextFrom(this.activeIndex + 1, 1)
    },
    activePrevItem(): void {
      if (this.activeIndex === -1) this.tryActiveFirstItem()
      else this.activateNextFrom(this.activeIndex - 1, -1)
    },
    activeLastItem(): void {
      this.activateNextFrom(this.items.length - 1, -1)
    },
    /** Moves by one entry less than show at a time, so that one stays in view, or else to the end. */
    activePage(step: 1 | -1): void {
      const entry = entryElement(this.items[0])
      if (!entry) return
      const shown = Math.max(1, Math.floor(this.$el.clientHeight / entry.offsetHeight) - 1)
      if (this.activateNextFrom(this.activeIndex + step * shown, step)) return
      if (step > 0) this.activeLastItem()
      else this.tryActiveFirstItem()
    },
    /** The first entry from here on that can be active, if any. It doesn't go on at the other end. */
    activateNextFrom(start: number, step: 1 | -1): boolean {
      for (let index = start; this.items[index]; index += step) {
        if (!this.items[index]?.activatable) continue
        this.activeItemByIndex(index)
        this.revealActiveItem()
        return true
      }
      return false
    },
    /** The pointer must not move the entries under itself, so only the keyboard scrolls them. */
    revealActiveItem(): void {
      const element = entryElement(this.items[this.activeIndex])
      if (element) scrollTo(element, { scrollMode: 'if-needed', boundary: this.$el })
    },
    async activateOnOpening(): Promise<void> {
      await nextTick()
      if (typeof this.autoFocus === 'number') {
        this.activeItemByIndex(this.autoFocus)
        this.revealActiveItem()
      } else if (this.autoFocus && this.items.length > 0) {
        this.tryActiveFirstItem()
      } else if (this.autoFocus) {
        // A menu of other content is worked by keyboard, too.
        const [first] = obtainFocusableElements(this.$el.querySelector('.v-trap-focus-body'))
        if (first instanceof HTMLElement) focusWithoutScroll(first)
      }
    },
    /** Tab moves the focus by itself. */
    onFocusin({ target }: FocusEvent): void {
      const index = this.items.findIndex(item => entryElement(item) === target)
      if (index !== this.activeIndex) this.activeItemByIndex(index)
    },
  },
})

function entryElement(item: MenuEntry | undefined): HTMLElement | undefined {
  return elementOf(item?.$.proxy)
}

function hasFocus(item: MenuEntry): boolean {
  return entryElement(item) === document.activeElement
}
