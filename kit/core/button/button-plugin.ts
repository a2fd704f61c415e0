/*
 * Gathers the button components into one plugin, so that an app can add them together instead of
 * one by one.
 */
import { makePlugin } from '../plugin.ts'
import { BreakpointButtonsGroup } from './breakpoint-buttons-group.tsx'
import { Button } from './button.tsx'
import { ButtonDropdown } from './button-dropdown.tsx'
import { ButtonGroup } from './button-group.tsx'
import { ButtonSplit } from './button-split.tsx'

export const vButtonPlugin = makePlugin({
  components: [Button, ButtonGroup, ButtonDropdown, BreakpointButtonsGroup, ButtonSplit],
})
