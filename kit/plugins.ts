/*
 * Builds the installable plugins of the kit from its component and directive definitions.
 * Component families pass one definition or a list to `makePlugin`; directive plugins pass no
 * components and register in a callback that receives the app. The constants hold no state and do
 * not depend on one another, so an app may pick some and leave the rest. Their names are what apps
 * import from the index, and the order within a list is the order of registration, which the tests
 * check for several families.
 */
import { Avatar } from './controls/avatar/avatar.tsx'
import { Checkbox } from './controls/choice/checkbox.tsx'
import { Radio } from './controls/choice/radio.tsx'
import { RadioGroup } from './controls/choice/radio-group.tsx'
import { ColorCustomPanel } from './controls/color/color-custom-panel.tsx'
import { ColorCustomWindow } from './controls/color/color-custom-window.tsx'
import { ColorPicker } from './controls/color/color-picker.tsx'
import { ColorPickerDropdown } from './controls/color/color-picker-dropdown.tsx'
import { DatePicker } from './controls/dates/date-picker.tsx'
import { DatePickerMenu } from './controls/dates/date-picker-menu.tsx'
import { DateRangeOption } from './controls/dates/date-range-option.tsx'
import { DateSelect } from './controls/dates/date-select.tsx'
import { ScheduleField } from './controls/dates/schedule/schedule-field.tsx'
import { ScheduleTable } from './controls/dates/schedule/schedule-table.tsx'
import { Timeline } from './controls/dates/timeline/timeline.tsx'
import { Card } from './controls/expand/card.tsx'
import { Fieldset } from './controls/expand/fieldset.tsx'
import { SlideUpDownTransition } from './controls/expand/slide-up-down-transition.tsx'
import { FileButton } from './controls/file-button/file-button.tsx'
import { AdvancePanelColumns } from './controls/info/advance-panel-columns.tsx'
import { AdvancePanelForm } from './controls/info/advance-panel-form.tsx'
import { AdvancePanelGrid } from './controls/info/advance-panel-grid.tsx'
import { Whitetip } from './controls/info/whitetip.tsx'
import { OtpInput } from './controls/one-time-code/otp-input.tsx'
import { Breadcrumb } from './controls/overflow/breadcrumb.tsx'
import { OverflowList } from './controls/overflow/overflow-list.tsx'
import { OverflowListItem } from './controls/overflow/overflow-list-item.tsx'
import { OverflowToolbar } from './controls/overflow/overflow-toolbar.tsx'
import { Toolbar } from './controls/overflow/toolbar.tsx'
import { Affix } from './controls/panel/affix.tsx'
import { AlertBar } from './controls/panel/alert-bar.tsx'
import { Panel } from './controls/panel/panel.tsx'
import { StatusBar } from './controls/panel/status-bar.tsx'
import { SegmentControl } from './controls/segments/segment-control.tsx'
import { SegmentItem } from './controls/segments/segment-item.tsx'
import { BaseSelect } from './controls/select/base-select.ts'
import { MultipleSelect } from './controls/select/multiple/multiple-select.tsx'
import { MultipleSelectInput } from './controls/select/multiple/multiple-select-input.tsx'
import { SuperboxSelect } from './controls/select/multiple/superbox-select.ts'
import { SelectActionOption } from './controls/select/options/action-option.tsx'
import { SelectBaseOption } from './controls/select/options/base-option.tsx'
import { SelectCheckOption } from './controls/select/options/check-option.tsx'
import { SelectMultilineOption } from './controls/select/options/multiline-option.tsx'
import {
  SelectDividerOption,
  SelectGroupOption,
  SelectNoMatchOption,
} from './controls/select/options/quiet-options.tsx'
import { SelectTickOption } from './controls/select/options/tick-option.tsx'
import { SelectInput } from './controls/select/select-input.tsx'
import { SingleSelect } from './controls/select/single-select.tsx'
import { Slider } from './controls/slider/slider.tsx'
import { InputSteppers } from './controls/steppers/input-steppers.tsx'
import { pressing } from './controls/steppers/pressing.ts'
import { CopyCutField } from './controls/text-field/copy-cut-field.tsx'
import { HighlightBox } from './controls/text-field/highlight-box.tsx'
import { SearchInput } from './controls/text-field/search-input.tsx'
import { Input } from './controls/text-field/text-field.tsx'
import { Toggle } from './controls/toggle/toggle.tsx'
import { BreakpointButtonsGroup } from './core/button/breakpoint-buttons-group.tsx'
import { Button } from './core/button/button.tsx'
import { ButtonDropdown } from './core/button/button-dropdown.tsx'
import { ButtonGroup } from './core/button/button-group.tsx'
import { ButtonSplit } from './core/button/button-split.tsx'
import { Space } from './core/button/space.tsx'
import { ConfigProvider } from './core/config/config-provider.ts'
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
import { FormMultipleItem } from './forms/form/form-multiple-item.tsx'
import { IncrementalFormMultipleItem } from './forms/form/incremental-form-multiple-item.tsx'
import { Col } from './forms/grid/col.tsx'
import { Grid } from './forms/grid/grid.tsx'
import { Row } from './forms/grid/row.tsx'
import { SemanticSearch } from './forms/query-search/semantic-search.tsx'
import { DataViewList } from './panels/data-view/data-view.tsx'
import { DraggableResizable } from './panels/draggable-resizable/draggable-resizable.tsx'
import { EditMenu } from './panels/edit-menu/edit-menu.tsx'
import { EditMenuItem } from './panels/edit-menu/edit-menu-item.tsx'
import { EmptyView } from './panels/empty-view/empty-view.tsx'
import { ExpandableItem } from './panels/expandable-item/expandable-item.tsx'
import { InfoBoard } from './panels/info-board/info-board.tsx'
import { InfoMask } from './panels/info-board/info-mask.tsx'
import { ModuleList } from './panels/module-list/module-list.tsx'
import { ModuleListDivider } from './panels/module-list/module-list-divider.tsx'
import { ModuleListOption } from './panels/module-list/module-list-option.tsx'
import { ModuleListSection } from './panels/module-list/module-list-section.tsx'
import { OverflowText } from './panels/overflow-text/overflow-text.tsx'
import { ProgressBar } from './panels/progress-bar/progress-bar.tsx'
import { TabFooter } from './panels/tabs/tab-footer.tsx'
import { TabPane } from './panels/tabs/tab-pane.tsx'
import { Tabs } from './panels/tabs/tabs.tsx'
import * as typography from './panels/typography/typography.tsx'
import { Layout } from './services/layout/layout.tsx'
import { Spin } from './services/spin/spin.tsx'
import { SpinIcon } from './services/spin/spin-icon.tsx'
import { SpinInner } from './services/spin/spin-inner.tsx'
import { DataTable } from './tables/data-table/data-table.tsx'
import { SlideUpDown } from './tables/data-table/groups/slide-up-down.tsx'
import { DragTarget } from './tables/drag/drag-target.tsx'
import { DropArea } from './tables/drag/drop-area.tsx'
import { Ghost } from './tables/drag/ghost.tsx'
import { Pagination } from './tables/pagination/pagination.tsx'
import { TreePanel } from './tables/tree-panel/tree-panel.tsx'

/*
 * One plugin a family, so that an app installs the families it uses. Each component is registered
 * under "v" and the name in its definition: `DropArea` is "vDragZone".
 */

export const vAdvancePanelPlugin = makePlugin({
  components: [AdvancePanelGrid, AdvancePanelForm, AdvancePanelColumns],
})
/**
 * A single definition needs no array around it.
 */
export const vAffixPlugin = makePlugin({ components: Affix })
export const vAlertBarPlugin = makePlugin({ components: AlertBar })
export const vAvatarPlugin = makePlugin({ components: Avatar })
export const vBreadcrumbPlugin = makePlugin({ components: Breadcrumb })
/**
 * The five names are expected in just this order by the plugin tests, from "vButton" to
 * "vButtonSplit". `Space` lives in the same folder but has a plugin of its own.
 */
export const vButtonPlugin = makePlugin({
  components: [Button, ButtonGroup, ButtonDropdown, BreakpointButtonsGroup, ButtonSplit],
})
export const vCardPlugin = makePlugin({ components: Card })
export const vCheckboxPlugin = makePlugin({ components: Checkbox })
/**
 * The dropdown and both custom colour views come along with the picker, so a template can use each
 * of them alone.
 */
export const vColorPickerPlugin = makePlugin({
  components: [ColorPicker, ColorPickerDropdown, ColorCustomPanel, ColorCustomWindow],
})
/**
 * Registers the provider as a component. It sets no configuration by itself.
 */
export const vConfigProviderPlugin = makePlugin({ components: ConfigProvider })
export const vCopyCutFieldPlugin = makePlugin({ components: CopyCutField })
/**
 * Covers the picker and its menu only; `DateSelect` comes with the next plugin or with
 * `vSelectPlugin`.
 */
export const vDatePickerPlugin = makePlugin({ components: [DatePicker, DatePickerMenu] })
/**
 * Both components are also in `vSelectPlugin`. The definitions are the same objects, so a template
 * gets the same component by either way.
 */
export const vDateSelectPlugin = makePlugin({ components: [DateSelect, DateRangeOption] })
/**
 * Brings the table alone. The tests mount it in an app that also uses `AlignManagerPlugin` and
 * `BreakpointManagerPlugin`, and this plugin installs neither.
 */
export const vDataTablePlugin = makePlugin({ components: DataTable })
export const vDataViewPlugin = makePlugin({ components: DataViewList })
/**
 * The two ends of a drag: what is dragged and where it may be dropped. `Ghost` is from the same
 * folder but is installed by `vGhostPlugin`.
 */
export const vDraggablePlugin = makePlugin({ components: [DragTarget, DropArea] })
/**
 * Unrelated to `vDraggablePlugin` in spite of the name: neither registers the other's components.
 */
export const vDraggableResizablePlugin = makePlugin({ components: DraggableResizable })
export const vEditMenuPlugin = makePlugin({ components: [EditMenu, EditMenuItem] })
export const vEmptyViewPlugin = makePlugin({ components: EmptyView })
export const vExpandableItemPlugin = makePlugin({ components: ExpandableItem })
export const vFieldsetPlugin = makePlugin({ components: Fieldset })
export const vFileButtonPlugin = makePlugin({ components: FileButton })
/**
 * Registers components only. The directive "form-component" needs `vFormComponentPlugin` besides.
 */
export const vFormPlugin = makePlugin({
  components: [Form, FormItem, FormMultipleItem, IncrementalFormMultipleItem],
})
export const vGhostPlugin = makePlugin({ components: Ghost })
/**
 * Gives "vGrid", "vCol" and "vRow", in this order.
 */
export const vGridLayoutPlugin = makePlugin({ components: [Grid, Col, Row] })
export const vHighlightBoxPlugin = makePlugin({ components: HighlightBox })
/**
 * Registers the component only. `useIconManager` stays undefined until `IconManagerPlugin` is
 * installed, which also takes options such as `iconType`.
 */
export const vIconPlugin = makePlugin({ components: Icon })
/**
 * The board does not bring `InfoMask`, which has the next plugin to itself.
 */
export const vInfoBoardPlugin = makePlugin({ components: InfoBoard })
export const vInfoMaskPlugin = makePlugin({ components: InfoMask })
export const vInputPlugin = makePlugin({ components: Input })
/**
 * The directive "pressing" comes from the same folder, but is registered by `vPressingPlugin`.
 */
export const vInputSteppersPlugin = makePlugin({ components: InputSteppers })
/**
 * The two toolbars have no plugin of their own here: an app that wants them in templates installs
 * the layout family.
 */
export const vLayoutPlugin = makePlugin({ components: [Layout, Toolbar, OverflowToolbar] })
export const vMenuPlugin = makePlugin({
  components: [Menu, MenuItem, MenuSubmenu, MenuGroup, MenuDivider],
})
/**
 * The list with its three kinds of content: options, sections and dividers.
 */
export const vModuleListPlugin = makePlugin({
  components: [ModuleList, ModuleListOption, ModuleListSection, ModuleListDivider],
})
export const vOtpInputPlugin = makePlugin({ components: OtpInput })
export const vOverflowListPlugin = makePlugin({ components: [OverflowList, OverflowListItem] })
export const vOverflowTextPlugin = makePlugin({ components: OverflowText })
export const vPaginationPlugin = makePlugin({ components: Pagination })
/**
 * `StatusBar` comes with the panel, whereas `AlertBar` and `Affix` from the same folder are
 * installed one by one.
 */
export const vPanelPlugin = makePlugin({ components: [Panel, StatusBar] })
/**
 * Only the component. The directive "tooltip" is a separate install, `vTooltipPlugin`.
 */
export const vPopupPlugin = makePlugin({ components: Popup })
/**
 * A portal and the place it can draw into are registered together, as "vPortal" and
 * "vPortalTarget".
 */
export const vPortalPlugin = makePlugin({ components: [Portal, PortalTarget] })
export const vProgressBarPlugin = makePlugin({ components: ProgressBar })
export const vRadioPlugin = makePlugin({ components: [Radio, RadioGroup] })
export const vRichTextPlugin = makePlugin({ components: RichText })
export const vScheduleFieldPlugin = makePlugin({ components: ScheduleField })
export const vScheduleTablePlugin = makePlugin({ components: ScheduleTable })
export const vSearchInputPlugin = makePlugin({ components: SearchInput })
export const vSegmentControlPlugin = makePlugin({ components: [SegmentControl, SegmentItem] })
/**
 * Not the same as the next one: this component belongs to the groups of the data table, the other
 * to the expanding controls.
 */
export const vSlideUpDownPlugin = makePlugin({ components: SlideUpDown })
export const vSlideUpDownTransitionPlugin = makePlugin({ components: SlideUpDownTransition })
export const vSliderPlugin = makePlugin({ components: Slider })
export const vSemanticSearchPlugin = makePlugin({ components: SemanticSearch })
/**
 * The largest family: the base select, the finished selects, the options they can show and their
 * inputs. A new kind of option has to be added here before templates can use it by name.
 * `DateSelect` and `DateRangeOption` are listed again so that this family is complete without
 * `vDateSelectPlugin`.
 */
export const vSelectPlugin = makePlugin({
  components: [
    BaseSelect,
    SingleSelect,
    MultipleSelect,
    SuperboxSelect,
    DateSelect,
    SelectBaseOption,
    SelectActionOption,
    SelectDividerOption,
    SelectGroupOption,
    SelectCheckOption,
    SelectNoMatchOption,
    SelectMultilineOption,
    SelectTickOption,
    DateRangeOption,
    SelectInput,
    MultipleSelectInput,
  ],
})
export const vSpacePlugin = makePlugin({ components: Space })
/**
 * Gives "vSpin", "vSpinInner" and "vSpinIcon", in this order.
 */
export const vSpinPlugin = makePlugin({ components: [Spin, SpinInner, SpinIcon] })
/**
 * `Tabs` imports its footer directly and draws it without this registration. `TabFooter` is listed
 * for templates that place one themselves, for example in the `fbar` slot.
 */
export const vTabsPlugin = makePlugin({ components: [Tabs, TabPane, TabFooter] })
export const vTimelinePlugin = makePlugin({ components: Timeline })
export const vTogglePlugin = makePlugin({ components: Toggle })
/**
 * A component that wraps content, unlike "auto-focus" below, which is a directive on a single
 * element.
 */
export const vTrapFocusPlugin = makePlugin({ components: TrapFocus })
/**
 * As with the data table, the managers that the tests install next to it are not part of this
 * plugin.
 */
export const vTreePanelPlugin = makePlugin({ components: TreePanel })
/**
 * Takes every export of the module, so a new component there is registered without a change here.
 * The names stay short: `P` becomes "vP" and `Hr` becomes "vHr".
 */
export const vTypoPlugin = makePlugin({ components: Object.values(typography) })
export const vWhitetipPlugin = makePlugin({ components: Whitetip })
/**
 * Registers only the virtual one; "vScrollbar" comes from `ScrollbarPlugin`.
 */
export const vVirtualScrollbarPlugin = makePlugin({ components: VirtualScrollbar })

/** Wrappers are made and used by reference, so there is nothing to register. */
export const withWrapPlugin = makePlugin({})

/**
 * Directives are registered without the "v-" that templates write: this one is used as
 * `v-auto-focus`. Render functions can pass the directive object to `withDirectives` and need no
 * install.
 */
export const vAutoFocusPlugin = makePlugin({}, app => {
  app.directive('auto-focus', autoFocus)
})
export const vClickoutsidePlugin = makePlugin({}, app => {
  app.directive('clickoutside', clickoutside)
})
/**
 * Kept apart from `vFormPlugin`, so an app that uses the form components and this directive
 * installs both.
 */
export const vFormComponentPlugin = makePlugin({}, app => {
  app.directive('form-component', formComponent)
})
export const vLongPressPlugin = makePlugin({}, app => {
  app.directive('long-press', longPress)
})
/**
 * Needed only where a template writes `v-pressing`; `vInputSteppersPlugin` does not add it.
 */
export const vPressingPlugin = makePlugin({}, app => {
  app.directive('pressing', pressing)
})
/**
 * Leaves the app's list of components empty, which the plugin tests rely on.
 */
export const vTooltipPlugin = makePlugin({}, app => {
  app.directive('tooltip', tooltip)
})
