import { defineComponent, mergeProps, type PropType, type VNode, withDirectives } from 'vue'
import { Button } from '#kit/core/button/button.tsx'
import { ButtonSplit } from '#kit/core/button/button-split.tsx'
import type { ButtonType } from '#kit/core/button/button-types.ts'
import { orliId, partId } from '#kit/core/directives/orli-id.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { Menu } from '#kit/core/menu/menu.tsx'
import { MenuDivider } from '#kit/core/menu/menu-divider.tsx'
import { MenuItem } from '#kit/core/menu/menu-item.tsx'
import { MenuSubmenu } from '#kit/core/menu/menu-submenu.tsx'
import { stringKey } from '#kit/core/text/string-key.ts'
import { type ListedItem, OverflowList, type OverflowState } from './overflow-list.tsx'
import './toolbar.css'

/** An entry of a menu */
export interface ToolbarEntry extends ListedItem {
  readonly title?: string
  /** "divider" for a line, else the type of the item's button. A "dropdown" opens its menu and reports no click. */
  readonly type?: string
  /** Properties of the button, and of the entry where `menuBind` is missing */
  readonly bind?: object
  readonly menuBind?: object
}

export interface ToolbarItem extends ToolbarEntry {
  /** Properties of the menu that the item's own button opens */
  readonly menu?: object
  readonly menuItems?: readonly ToolbarEntry[]
  /** The slot that draws the item in the row */
  readonly slot?: string
}

type ToolbarState = OverflowState<ToolbarItem>

/** A bar of buttons. Those that don't fit stand in the menu of another one at its end. */
export const OverflowToolbar = defineComponent({
  name: 'OverflowToolbar',
  mixins: [stringKey],
  props: {
    items: { type: Array as PropType<readonly ToolbarItem[]>, default: () => [] },
    minVisibleItemsNum: { type: Number, default: 1 },
    getMoreButtonText: Function as PropType<(state: ToolbarState) => string>,
    /** Properties of the menu of what doesn't fit */
    moreMenu: { type: Object, default: () => ({}) },
  },
  emits: eventNames('click-item'),
  methods: {
    getInnerMoreButtonText(state: ToolbarState): string {
      if (this.getMoreButtonText) return this.getMoreButtonText(state)
      return this._i18n('common', state.visibleItems.length === 0 ? 'action' : 'more')
    },
    isDropdown(item: ToolbarEntry): boolean {
      return item.type === 'dropdown'
    },
    isDivider(item: ToolbarEntry): boolean {
      return item.type === 'divider'
    },
    /** The same for an entry of a menu: apps know both. */
    isDividerMenuItem(item: ToolbarEntry): boolean {
      return this.isDivider(item)
    },
    getButtonType({ type = 'basic' }: ToolbarEntry): ButtonType {
      return type === 'basic' ? '' : (type as ButtonType)
    },
    getItemId(item: ToolbarEntry): string {
      return String(item.id ?? item.title)
    },
    getItemOrliId(item: ToolbarEntry, part = ''): string | undefined {
      return partId(this, this.getItemId(item) + part)
    },
    getMenuBind({ menuBind, bind }: ToolbarEntry): object | undefined {
      return menuBind ?? bind
    },
    onClickItem(item: ToolbarEntry): void {
      if (!this.isDropdown(item)) $emit(this, 'click-item', item)
    },
    /** Properties of a button or an entry, whose own listener for clicks is called, too */
    withClick(item: ToolbarEntry, properties: object = {}): Record<string, unknown> {
      const orliId = this.getItemOrliId(item)
      return mergeProps({ orliId }, { ...properties }, { onClick: () => this.onClickItem(item) })
    },
    renderEntry(entry: ToolbarEntry, index: number): VNode {
      const key = entry.id ?? `entry-${index}`
      const properties = this.withClick(entry, this.getMenuBind(entry))
      if (this.isDividerMenuItem(entry)) return <MenuDivider key={key} {...properties} />
      return <MenuItem key={key} title={entry.title} {...properties} />
    },
    renderItem(item: ToolbarItem) {
      const own = item.slot ? this.$slots[item.slot] : undefined
      if (own) return own({ item })
      if (this.isDivider(item)) return <ButtonSplit {...item.bind} />
      const menu = () => (
        <Menu {...item.menu} orliId={this.getItemOrliId(item, '-menu')}>
          {{ default: () => item.menuItems?.map(this.renderEntry) }}
        </Menu>
      )
      // An item with the name of a slot counts as one with a menu, also where the owner leaves the slot out.
      const hasMenu = item.menuItems || item.slot
      return (
        <Button type={this.getButtonType(item)} {...this.withClick(item, item.bind)}>
          {{ default: () => item.title, ...(hasMenu && { dropdown: menu }) }}
        </Button>
      )
    },
    renderOverflowEntry(item: ToolbarItem, index: number): VNode | undefined {
      if (item.menuItems) {
        return (
          <MenuSubmenu
            key={item.id ?? `entry-${index}`}
            title={item.title}
            orliId={this.getItemOrliId(item, '-submenu')}
            {...this.getMenuBind(item)}
          >
            {{ default: () => item.menuItems?.map(this.renderEntry) }}
          </MenuSubmenu>
        )
      }
      if (!this.isDivider(item)) return this.renderEntry(item, index)
      // A line before the first entry would part it from nothing.
      return index === 0 ? undefined : (
        <MenuDivider key={`entry-${index}`} orliId={`divider-${index}`} />
      )
    },
    renderMoreButton(state: ToolbarState): VNode {
      const menu = () => (
        <Menu {...this.moreMenu} orliId={partId(this, 'more-menu')}>
          {{ default: () => state.overflowItems.map(this.renderOverflowEntry) }}
        </Menu>
      )
      return (
        <Button type="dropdown" orliId={partId(this, 'more')}>
          {{ default: () => this.getInnerMoreButtonText(state), dropdown: menu }}
        </Button>
      )
    },
  },
  render() {
    const { $slots } = this
    const slots = {
      'overflow-start-anchor': $slots['overflow-start-anchor'],
      'overflow-end-anchor': $slots['overflow-end-anchor'],
      'overflow-item': (state: ToolbarState) =>
        $slots['overflow-item']?.(state) ?? this.renderMoreButton(state),
      default: ({ item }: { item: ToolbarItem }) => this.renderItem(item),
    }
    return withDirectives(
      <div class="v-toolbar v-overflow-toolbar" role="toolbar">
        <OverflowList items={this.items} minVisibleItemsNum={this.minVisibleItemsNum}>
          {slots}
        </OverflowList>
        <div class="right-wrapper">{$slots.right?.()}</div>
      </div>,
      [[orliId]],
    )
  },
})
