/*
 * Builds the header's menu button, whose entries each show or hide one column through
 * `table.displayColumn`. It keeps no state: ticks are read from the table's columns whenever the
 * entries are drawn.
 */
import type { VNode } from 'vue'
import { Button } from '#kit/core/button/button.tsx'
import { Icon } from '#kit/core/icon/icon.tsx'
import { Menu } from '#kit/core/menu/menu.tsx'
import { MenuItem } from '#kit/core/menu/menu-item.tsx'
import type { DataTableHost } from '../table-host.ts'
import '../cells/table-icons.ts'

/** The button at the header's end, and the menu in which columns are shown and hidden. */
export function columnMenu(table: DataTableHost): VNode | undefined {
  const { enableHdMenu, hdMenuItems } = table
  // Other values of `enableHdMenu` mean no button, and neither does a menu without entries get
  // one.
  const isEnabled = enableHdMenu === true || enableHdMenu === 'sticky'
  if (!isEnabled || hdMenuItems.length === 0) return undefined
  // A function, so that the entries are built when the menu draws its slot. The menu stays open
  // after a choice, which lets the user switch several columns in a row.
  const entries = () =>
    hdMenuItems.map(column => (
      <MenuItem
        key={table.keyOfColumn(column)}
        type="checkbox"
        title={column.title ?? ''}
        selected={!column.hide && table.keyOfColumn(column) !== table.lastShownColumn}
        closeOnSelect={false}
        orliId={table.partId('menu-item')}
        onChanged={(state: boolean) => void table.displayColumn(column, state)}
      />
    ))
  const menu = () => (
    <Menu class="v-table__menu" width="auto" orliId={table.partId('menu')}>
      {{ default: entries }}
    </Menu>
  )
  return (
    <Button
      class="v-table-header-hd-menu"
      type="styleless"
      display="icon"
      alignment={{ pos: 'tr->br', offset: [2, 0], opts: { constrainHeight: true } }}
      activeFormItem={false}
      useBreakpoint={false}
      aria-label={table._i18n('common', 'more')}
      orliId={table.partId('show-menu')}
    >
      {{
        icon: () => <Icon name="data-table-header-menu" svgIconSet="set16" class="hd-menu-icon" />,
        dropdown: menu,
      }}
    </Button>
  )
}
