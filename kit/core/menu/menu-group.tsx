/*
 * Shows entries under an optional title and stands between them and the menu. Entries report their
 * creation and removal here by events, which keeps `items` current, and changes of `disabled` are
 * handed on through that list. The `select` event of a chosen entry is passed to the menu, with
 * `singleSelect` after the other entries have been deselected.
 */
import { defineComponent } from 'vue'
import { emitter } from '../events/emitter.ts'
import { eventNames } from '../events/event-names.ts'
import { $on } from '../events/registry.ts'
import { removeItems } from '../remove-items.ts'
import type { MenuItem } from './menu-item.tsx'
import '../theme.css'
import './menu.css'

type Entry = InstanceType<typeof MenuItem>

/** Entries under a title of their own, which can be disabled together or act as one choice. */
export const MenuGroup = defineComponent({
  name: 'MenuGroup',
  mixins: [emitter],
  props: {
    title: String,
    singleSelect: Boolean,
    disabled: Boolean,
  },
  emits: eventNames('item-created', 'item-removed', 'select'),
  data: () => ({ items: [] as Entry[] }),
  watch: {
    disabled: 'setDisableAll',
  },
  created() {
    $on(this, 'item-created', (item: Entry) => {
      // The watcher on `disabled` reacts to later changes only, so a new entry gets the present
      // state here.
      item.setDisabled(this.disabled)
      this.items.push(item)
    })
    $on(this, 'item-removed', (item: Entry) => removeItems(this.items, item))
    $on(this, 'select', (item: Entry, selected: boolean) => {
      if (this.singleSelect) this.onSingleSelect(item)
      // A click on an entry that is already selected arrives with false; under `singleSelect` it
      // stays selected, so true is passed on.
      this.dispatch('Menu', 'select', [item, this.singleSelect || selected])
    })
    this.dispatch('Menu', 'group-created', [this])
  },
  methods: {
    onSingleSelect(chosen: Entry): void {
      for (const item of this.items) if (item !== chosen) item.setSelected(false)
      chosen.setSelected(true)
    },
    setDisableAll(disabled: boolean): void {
      for (const item of this.items) item.setDisabled(disabled)
    },
  },
  render() {
    const { title, $slots } = this
    return (
      // biome-ignore lint/a11y/useSemanticElements: a fieldset is for forms
      <div class={['v-menu-group', { 'v-menu-group-disabled': this.disabled }]} role="group">
        {$slots.title?.() ?? (title ? <div class="v-menu-group-title">{title}</div> : undefined)}
        {$slots.default?.()}
      </div>
    )
  },
})
