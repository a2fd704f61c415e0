/*
 * Hands the menu and the components used inside it to `makePlugin` together, so one plugin covers
 * them.
 */
import { makePlugin } from '../plugin.ts'
import { Menu } from './menu.tsx'
import { MenuDivider } from './menu-divider.tsx'
import { MenuGroup } from './menu-group.tsx'
import { MenuItem } from './menu-item.tsx'
import { MenuSubmenu } from './menu-submenu.tsx'

export const vMenuPlugin = makePlugin({
  components: [Menu, MenuItem, MenuSubmenu, MenuGroup, MenuDivider],
})
