import { HighlightBox } from './controls/text-field/highlight-box.tsx'
import { Input } from './controls/text-field/text-field.tsx'
import { BreakpointButtonsGroup } from './core/button/breakpoint-buttons-group.tsx'
import { Button } from './core/button/button.tsx'
import { ButtonDropdown } from './core/button/button-dropdown.tsx'
import { ButtonGroup } from './core/button/button-group.tsx'
import { ButtonSplit } from './core/button/button-split.tsx'
import { Space } from './core/button/space.tsx'
import { ConfigProvider } from './core/config.ts'
import { autoFocus } from './core/directives/auto-focus.ts'
import { clickoutside } from './core/directives/clickoutside.ts'
import { longPress } from './core/directives/long-press.ts'
import { TrapFocus } from './core/focus/trap-focus.tsx'
import { Icon } from './core/icon/icon.tsx'
import { Menu } from './core/menu/menu.tsx'
import { MenuDivider } from './core/menu/menu-divider.tsx'
import { MenuGroup } from './core/menu/menu-group.tsx'
import { MenuItem } from './core/menu/menu-item.tsx'
import { MenuSubmenu } from './core/menu/menu-submenu.tsx'
import { makePlugin } from './core/plugin.ts'
import { Portal } from './core/popup/portal.tsx'
import { PortalTarget } from './core/popup/portal-target.tsx'
import { VirtualScrollbar } from './core/scrollbar/virtual-scrollbar.tsx'
import { RichText } from './core/text/rich-text.ts'
import { Popup } from './core/tooltip/popup.tsx'
import { tooltip } from './core/tooltip/tooltip.ts'
import { Form } from './forms/form/form.tsx'
import { formComponent } from './forms/form/form-component.ts'
import { FormItem } from './forms/form/form-item.tsx'
import { IncrementalFormMultipleItem } from './forms/form/incremental-form-item.tsx'
import { FormMultipleItem } from './forms/form/multiple-form-item.tsx'
import { Col } from './forms/grid/col.tsx'
import { Grid } from './forms/grid/grid.tsx'
import { Row } from './forms/grid/row.tsx'
import { Layout } from './services/layout/layout.tsx'
import { Spin } from './services/spin/spin.tsx'
import { SpinIcon } from './services/spin/spin-icon.tsx'
import { SpinInner } from './services/spin/spin-inner.tsx'

/*
 * One plugin a family, so that an app installs the families it uses. Each component is registered
 * under "v" and its own name.
 */

export const vButtonPlugin = makePlugin({
  components: [Button, ButtonGroup, ButtonDropdown, BreakpointButtonsGroup, ButtonSplit],
})
export const vConfigProviderPlugin = makePlugin({ components: ConfigProvider })
export const vFormPlugin = makePlugin({
  components: [Form, FormItem, FormMultipleItem, IncrementalFormMultipleItem],
})
export const vGridLayoutPlugin = makePlugin({ components: [Grid, Col, Row] })
export const vHighlightBoxPlugin = makePlugin({ components: HighlightBox })
export const vIconPlugin = makePlugin({ components: Icon })
export const vInputPlugin = makePlugin({ components: Input })
export const vLayoutPlugin = makePlugin({ components: Layout })
export const vMenuPlugin = makePlugin({
  components: [Menu, MenuItem, MenuSubmenu, MenuGroup, MenuDivider],
})
export const vPopupPlugin = makePlugin({ components: Popup })
export const vPortalPlugin = makePlugin({ components: [Portal, PortalTarget] })
export const vRichTextPlugin = makePlugin({ components: RichText })
export const vSpacePlugin = makePlugin({ components: Space })
export const vSpinPlugin = makePlugin({ components: [Spin, SpinInner, SpinIcon] })
export const vTrapFocusPlugin = makePlugin({ components: TrapFocus })
export const vVirtualScrollbarPlugin = makePlugin({ components: VirtualScrollbar })

/** Wrappers are made and used by reference, so there is nothing to register. */
export const withWrapPlugin = makePlugin({})

export const vAutoFocusPlugin = makePlugin({}, app => {
  app.directive('auto-focus', autoFocus)
})
export const vClickoutsidePlugin = makePlugin({}, app => {
  app.directive('clickoutside', clickoutside)
})
export const vFormComponentPlugin = makePlugin({}, app => {
  app.directive('form-component', formComponent)
})
export const vLongPressPlugin = makePlugin({}, app => {
  app.directive('long-press', longPress)
})
export const vTooltipPlugin = makePlugin({}, app => {
  app.directive('tooltip', tooltip)
})
