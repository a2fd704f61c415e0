/*
 * Renders a path as a row of buttons with dividers, and folds it step by step until it fits.
 * `displayItems` is the row on screen: each pass rebuilds it from the items and a fold, lets Vue
 * render it, and then measures the spacer at its end. A new size, new items or new actions start
 * another pass from the unfolded row. Folded items stay reachable in a menu, whose entries report
 * clicks as the items of the row do.
 */
import { defineComponent, nextTick, type PropType, type VNode, withDirectives } from 'vue'
import { Button } from '#kit/core/button/button.tsx'
import { orliId, partId } from '#kit/core/directives/orli-id.ts'
import { addResizeListener } from '#kit/core/dom/observers.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import { vIconBreadcrumbSlash, vIconTriangleDown } from '#kit/core/icon/icon-registry.ts'
import { iconify } from '#kit/core/icon/iconify.ts'
import { Menu } from '#kit/core/menu/menu.tsx'
import { MenuDivider } from '#kit/core/menu/menu-divider.tsx'
import { MenuItem } from '#kit/core/menu/menu-item.tsx'
import { stringKey } from '#kit/core/text/string-key.ts'
import {
  type ActionEntry,
  type BreadcrumbItem,
  buildRow,
  type DisplayItem,
  foldFurther,
  type RowFold,
  unfolded,
} from './breadcrumb-row.ts'
import { countFitting } from './count-fitting.ts'
import './breadcrumb.css'

// Registered on import, so that both names are known before `renderItem` asks for them.
registerIcon('breadcrumb-slash', vIconBreadcrumbSlash)
registerIcon('action-dropdown', vIconTriangleDown)

/** px */
const menuWidth = 200

/** A path, shortened to the room that there is. */
export const Breadcrumb = defineComponent({
  name: 'Breadcrumb',
  mixins: [iconify, stringKey],
  props: {
    items: { type: Array as PropType<readonly BreadcrumbItem[]>, default: () => [] },
    /** Of a menu at the last item; true for one without entries */
    actionMenuItems: {
      type: [Array, Boolean] as PropType<readonly ActionEntry[] | boolean>,
      default: false,
    },
  },
  emits: eventNames('click-item'),
  data: () => ({
    displayItems: [] as readonly DisplayItem[],
    /** Counts the runs that fit the row: an older one stops when a newer one has begun. */
    newestRun: 0,
    stopWatchingSize: undefined as (() => void) | undefined,
  }),
  computed: {
    // An empty array and undefined differ here: `buildRow` makes the last item an action for any
    // array, even an empty one. So `true` gives a menu without entries, which the slot may fill,
    // while `false` and an empty list of the owner give none.
    innerActionMenuItems(): readonly ActionEntry[] | undefined {
      const { actionMenuItems: actions } = this
      if (typeof actions === 'boolean') return actions ? [] : undefined
      return actions.length > 0 ? actions : undefined
    },
  },
  watch: { items: 'genFeasibleDisplayItems', actionMenuItems: 'genFeasibleDisplayItems' },
  // The watchers don't run for the first values, and nothing can be measured before mounting, so
  // the first render gets the whole row.
  created() {
    this.displayItems = buildRow(this.items, unfolded, this.innerActionMenuItems)
  },
  mounted() {
    // Also calls back once for the first size.
    this.stopWatchingSize = addResizeListener(this.$el, () => void this.genFeasibleDisplayItems())
  },
  beforeUnmount() {
    this.stopWatchingSize?.()
    // Makes a run that still waits for a render out of date, so it stops instead of folding on.
    this.newestRun += 1
  },
  methods: {
    /**
     * Not by `isSqueezed`: shortened names give way together with the spacer, which is narrower then, and only
     * vanishes when they can't become any shorter.
     */
    async isWidthFit(): Promise<boolean> {
      // The new row must be in the DOM before the spacer is measured, else the width would be that
      // of the step before.
      await nextTick()
      const spacer = this.$refs.spacer
      // Without a spacer, as after unmounting, the row counts as fitting, which ends the loop.
      return !(spacer instanceof HTMLElement) || spacer.getBoundingClientRect().width > 0
    },
    // Tries one fold after another, from the whole row on, and leaves the first that fits. If none
    // does, the last and shortest one stays. It starts over each time because a row that has
    // become wider may show more again.
    async genFeasibleDisplayItems(): Promise<void> {
      this.newestRun += 1
      const run = this.newestRun
      const show = (fold: RowFold) => {
        this.displayItems = buildRow(this.items, fold, this.innerActionMenuItems)
        return this.isWidthFit()
      }
      let fold: RowFold | undefined = unfolded
      // The run is compared after the wait, since a newer one can begin only meanwhile. An older
      // run thus leaves before it overwrites the newer one's row.
      while (fold && !(await show(fold)) && run === this.newestRun) {
        // Only the first step may jump ahead: the widths of all items can be read just while the
        // unfolded row is rendered.
        if (fold === unfolded) fold = this.foldHopelessItems()
        fold = foldFurther(fold, this.items.length)
      }
    },
    /**
     * Skips the steps that can't fit, by the widths of the items alone. One item less is folded than
     * that takes: the caller goes on with the next step.
     */
    foldHopelessItems(): RowFold {
      const root: HTMLElement = this.$el
      // Relies on the classes of `getItemClass`. Dividers are left out, so the estimate is never
      // stricter than the real row.
      const items = [...root.querySelectorAll(':scope > .item:not(.divider)')]
      const [first = 0, ...others] = items.map(item => item.getBoundingClientRect().width)
      // Counts in the order in which items are kept: the first, then from the last backwards. With
      // widths 100, 80, 80, 80, 80, 120 and room for 300, it adds 100 + 120 + 80 and keeps 3. This
      // returns 6 - 3 - 1 = 2 folded, and `foldFurther` makes it 3. The ends never fold, hence at
      // least 2.
      const kept = Math.max(2, countFitting([first, ...others.reverse()], root.clientWidth))
      return { ...unfolded, folded: Math.max(0, items.length - kept - 1) }
    },
    // Also serves the entries of both menus, which have no `type` and so are reported. The buttons
    // that open a menu are not.
    onClickItem(item: DisplayItem | BreadcrumbItem): void {
      const type = 'type' in item ? item.type : undefined
      if (type !== 'compressed' && type !== 'action') $emit(this, 'click-item', item)
    },
    getItemClass(item: DisplayItem): unknown[] {
      return ['item', item.type, { ellipsis: 'ellipsis' in item && item.ellipsis }]
    },
    getItemTooltip({ type, display }: DisplayItem) {
      // Three dots and a slash have no name worth showing; the others may be cut short in the row.
      return type === 'divider' || type === 'compressed' ? false : { content: display }
    },
    // `name` keeps the ids of the two menus apart, as both can be in one row.
    renderMenu(name: string, entries: readonly ActionEntry[]): VNode {
      const items = () =>
        entries.map((entry, index) =>
          entry === '-' ? (
            <MenuDivider key={index} orliId={partId(this, `${name}-menu-divider-${index}`)} />
          ) : (
            <MenuItem
              key={entry.id}
              title={entry.display}
              tooltip={entry.display}
              orliId={partId(this, `${name}-menu-menuItem-${entry.id}`)}
              onClick={() => this.onClickItem(entry)}
            />
          ),
        )
      return (
        <Menu width={menuWidth} orliId={partId(this, `${name}-menu`)}>
          {{ default: items }}
        </Menu>
      )
    },
    renderDropdown(item: DisplayItem): (() => unknown) | undefined {
      if (item.type === 'compressed') return () => this.renderMenu('compressed', item.items)
      if (item.type !== 'action') return undefined
      // The slot replaces the menu of the actions only; folded items are always listed by the
      // component itself.
      return () =>
        this.$slots['action-menu-dropdown']?.({ items: item.items }) ??
        this.renderMenu('action', item.items)
    },
    renderItem(item: DisplayItem, index: number): VNode {
      const classes = this.getItemClass(item)
      if (item.type === 'divider') {
        return <Icon key={item.id} name="breadcrumb-slash" class={classes} type={this.iconType} />
      }
      // Indexes count the dividers, too: three items take places 0 to 4. The ids of the buttons
      // are built from these, so the last of five items has 8 in the whole row and 6 once two are
      // folded.
      const isLast = index === this.displayItems.length - 1
      const name = item.type === 'normal' ? 'remain' : item.type
      const content = () => [
        <span class="name">{item.display}</span>,
        item.type === 'action' && (
          <Icon name="action-dropdown" svgIconSet="set01" type={this.iconType} />
        ),
      ]
      // Undefined for a normal item, and then the button gets no `dropdown` slot at all.
      const dropdown = this.renderDropdown(item)
      return (
        <Button
          key={item.id}
          type="styleless"
          class={classes}
          tooltip={this.getItemTooltip(item)}
          // Screen readers pass over its text, three dots.
          aria-label={item.type === 'compressed' ? this._i18n('common', 'more') : undefined}
          aria-current={isLast ? 'page' : undefined}
          orliId={partId(this, `${name}-button-${index}`)}
          onClick={() => this.onClickItem(item)}
        >
          {{ default: content, ...(dropdown && { dropdown }) }}
        </Button>
      )
    },
  },
  // The spacer has to stay in each render, as `isWidthFit` takes its width for the room left over.
  render() {
    return withDirectives(
      <div class="v-breadcrumb">
        {this.displayItems.map(this.renderItem)}
        <div ref="spacer" class="v-breadcrumb-spacer" />
      </div>,
      [[orliId]],
    )
  },
})
