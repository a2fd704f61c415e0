import { defineComponent, nextTick, type PropType } from 'vue'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { focusFirstDescendant } from '#kit/core/focus/focusable.ts'
import { provide } from '#kit/core/provide.ts'
import { Scrollbar } from '#kit/core/scrollbar/scrollbar.tsx'
import { EditMenuItem } from './edit-menu-item.tsx'
import './edit-menu.css'

export interface EditAction {
  readonly display?: string
  readonly value?: string | number
  /** The menu shows these once the action has been pressed. */
  readonly subItems?: readonly EditAction[]
  /** Name of a slot that takes the action's place */
  readonly useSlot?: string
}

/** Actions over selected text, in a row that scrolls and leads from an action to its own ones */
export const EditMenu = defineComponent({
  name: 'EditMenu',
  // For what apps put into the slots
  mixins: [provide('edit-menu')],
  props: { items: { type: Array as PropType<readonly EditAction[]>, default: () => [] } },
  emits: eventNames('click-item', 'switch-items'),
  data() {
    return { shownItems: this.items, reachLeft: false, reachRight: false }
  },
  watch: {
    items(items: readonly EditAction[]) {
      this.shownItems = items
    },
  },
  methods: {
    /** The pressed action goes with the old ones; if it had the focus, the first new one takes that. */
    async switchTo(items: readonly EditAction[]): Promise<void> {
      const hadFocus = this.$el.contains(document.activeElement)
      this.shownItems = items
      await nextTick()
      if (hadFocus) focusFirstDescendant(this.$el)
    },
    press(item: EditAction): void {
      if (item.subItems) void this.switchTo(item.subItems)
      $emit(this, 'click-item', item)
      // Also for an action that leads to no others: apps then get nothing with it.
      $emit(this, 'switch-items', item.subItems)
    },
    renderItem(item: EditAction) {
      if (item.useSlot) return this.$slots[item.useSlot]?.()
      const press = { onClick: () => this.press(item) }
      return (
        <EditMenuItem key={item.value} hasMore={Boolean(item.subItems)} {...press}>
          {{ default: () => item.display }}
        </EditMenuItem>
      )
    },
  },
  render() {
    if (this.shownItems.length === 0) return undefined
    const ends = {
      onReachLeft: () => Object.assign(this, { reachLeft: true }),
      onNotReachLeft: () => Object.assign(this, { reachLeft: false }),
      onReachRight: () => Object.assign(this, { reachRight: true }),
      onNotReachRight: () => Object.assign(this, { reachRight: false }),
    }
    return (
      <div class="v-edit-menu">
        <Scrollbar innerClass="edit-menu-scrollbar-inner" showXRail={false} {...ends}>
          {{ default: () => this.shownItems.map(this.renderItem) }}
        </Scrollbar>
        {!this.reachLeft && <div class="prev-filter gradient-filter" />}
        {!this.reachRight && <div class="next-filter gradient-filter" />}
      </div>
    )
  },
})
