/*
 * What the kit offers to apps. The use-functions change when their manager is installed: read them
 * from here when they are called, not before.
 *
 * Texts read "common:more" until a language is there: wait for `$changeLang(code)` of `i18nPlugin`
 * before anything is mounted. In debug mode it reminds of that at each call.
 */

export { Avatar as vAvatar } from './controls/avatar/avatar.tsx'
export { Checkbox as vCheckbox } from './controls/choice/checkbox.tsx'
export { Radio as vRadio } from './controls/choice/radio.tsx'
export { RadioGroup as vRadioGroup } from './controls/choice/radio-group.tsx'
export { ColorCustomPanel as vColorCustomPanel } from './controls/color/color-custom-panel.tsx'
export { ColorCustomWindow as vColorCustomWindow } from './controls/color/color-custom-window.tsx'
export { ColorPicker as vColorPicker } from './controls/color/color-picker.tsx'
export { ColorPickerDropdown as vColorPickerDropdown } from './controls/color/color-picker-dropdown.tsx'
export { DatePicker as vDatePicker } from './controls/dates/date-picker.tsx'
export { DatePickerMenu as vDatePickerMenu } from './controls/dates/date-picker-menu.tsx'
export { DateRangeOption as vSelectDateOption } from './controls/dates/date-range-option.tsx'
export { DateSelect as vDateSelect } from './controls/dates/date-select.tsx'
export * from './controls/dates/formats.ts'
export { ScheduleField as vScheduleField } from './controls/dates/schedule/schedule-field.tsx'
export { ScheduleTable as vScheduleTable } from './controls/dates/schedule/schedule-table.tsx'
export { Timeline as vTimeline } from './controls/dates/timeline/timeline.tsx'
export { Card as vCard } from './controls/expand/card.tsx'
export { Fieldset as vFieldset } from './controls/expand/fieldset.tsx'
export { SlideUpDownTransition as vSlideUpDownTransition } from './controls/expand/slide-up-down-transition.tsx'
export { FileButton as vFileButton } from './controls/file-button/file-button.tsx'
export { AdvancePanelColumns as vAdvancePanelColumns } from './controls/info/advance-panel-columns.tsx'
export { AdvancePanelForm as vAdvancePanelForm } from './controls/info/advance-panel-form.tsx'
export { AdvancePanelGrid as vAdvancePanelGrid } from './controls/info/advance-panel-grid.tsx'
export { Whitetip as vWhitetip } from './controls/info/whitetip.tsx'
export { OtpInput as vOtpInput } from './controls/one-time-code/otp-input.tsx'
export { Breadcrumb as vBreadcrumb } from './controls/overflow/breadcrumb.tsx'
export { OverflowList as vOverflowList } from './controls/overflow/overflow-list.tsx'
export { OverflowListItem as vOverflowListItem } from './controls/overflow/overflow-list-item.tsx'
export { OverflowToolbar as vOverflowToolbar } from './controls/overflow/overflow-toolbar.tsx'
export { Toolbar as vToolbar } from './controls/overflow/toolbar.tsx'
export { Affix as vAffix } from './controls/panel/affix.tsx'
export { AlertBar as vAlertBar } from './controls/panel/alert-bar.tsx'
export { Panel as vPanel } from './controls/panel/panel.tsx'
export { StatusBar as vStatusBar } from './controls/panel/status-bar.tsx'
export { SegmentControl as vSegmentControl } from './controls/segments/segment-control.tsx'
export { SegmentItem as vSegmentItem } from './controls/segments/segment-item.tsx'
export { BaseSelect as vBaseSelect } from './controls/select/base-select.ts'
export { MultipleSelect as vMultipleSelect } from './controls/select/multiple/multiple-select.tsx'
export { MultipleSelectInput as vMultipleSelectInput } from './controls/select/multiple/multiple-select-input.tsx'
export { SuperboxSelect as vSuperboxSelect } from './controls/select/multiple/superbox-select.ts'
export { SelectActionOption as vSelectActionOption } from './controls/select/options/action-option.tsx'
export { SelectBaseOption as vSelectBaseOption } from './controls/select/options/base-option.tsx'
export { SelectCheckOption as vSelectCheckOption } from './controls/select/options/check-option.tsx'
export { SelectMultilineOption as vSelectMultilineOption } from './controls/select/options/multiline-option.tsx'
export {
  SelectDividerOption as vSelectDividerOption,
  SelectGroupOption as vSelectGroupOption,
  SelectNoMatchOption as vSelectNoMatchOption,
} from './controls/select/options/quiet-options.tsx'
export { SelectTickOption as vSelectTickOption } from './controls/select/options/tick-option.tsx'
export { SelectInput as vSelectInput } from './controls/select/select-input.tsx'
export { OPTION_TYPE } from './controls/select/select-option.ts'
export { SingleSelect as vSingleSelect } from './controls/select/single-select.tsx'
export {
  eventToSelectStrategy,
  isSelectOneStrategy,
  isSelectRangeStrategy,
  SelectStrategy,
} from './controls/selection/select-strategy.ts'
export { selectable } from './controls/selection/selectable.ts'
export { Slider as vSlider } from './controls/slider/slider.tsx'
export { InputSteppers as vInputSteppers } from './controls/steppers/input-steppers.tsx'
export { pressing } from './controls/steppers/pressing.ts'
export { CopyCutField as vCopyCutField } from './controls/text-field/copy-cut-field.tsx'
export { HighlightBox as vHighlightBox } from './controls/text-field/highlight-box.tsx'
export { SearchInput as vSearchInput } from './controls/text-field/search-input.tsx'
export { Input as vInput } from './controls/text-field/text-field.tsx'
export { Toggle as vToggle } from './controls/toggle/toggle.tsx'
export {
  AlignManager,
  AlignManagerPlugin,
  alignSymbol,
  fillRect,
  useAlignManager,
} from './core/align/align-manager.ts'
export { ANCHOR_REGEX, toFullName } from './core/align/anchors.ts'
export { getContainerBox } from './core/align/container-view.ts'
export { constrain, constrainSize, getConstrainWay } from './core/align/repair.ts'
export * from './core/app-helpers.ts'
export { __VERSION__ as version } from './core/build.ts'
export { BreakpointButtonsGroup as vBreakpointButtonsGroup } from './core/button/breakpoint-buttons-group.tsx'
export { Button as vButton } from './core/button/button.tsx'
export { ButtonDropdown as vButtonDropdown } from './core/button/button-dropdown.tsx'
export { ButtonGroup as vButtonGroup } from './core/button/button-group.tsx'
export { ButtonSplit as vButtonSplit } from './core/button/button-split.tsx'
export { Space as vSpace } from './core/button/space.tsx'
export { useConfigConsumer } from './core/config/config-consumer.ts'
export {
  ConfigManager,
  ConfigManagerPlugin,
  configSymbol,
  useConfigManager,
} from './core/config/config-manager.ts'
export { ConfigProvider as vConfigProvider, configProps } from './core/config/config-provider.ts'
export { autoFocus } from './core/directives/auto-focus.ts'
export { clickoutside, doHandler as doClickOutsideHandler } from './core/directives/clickoutside.ts'
export { longPress } from './core/directives/long-press.ts'
export { orliId, orliIdMixin, orliIdPlugin } from './core/directives/orli-id.ts'
export { emitter } from './core/events/emitter.ts'
export { formComponentMixin } from './core/field/form-component-mixin.ts'
export { TrapFocus as vTrapFocus } from './core/focus/trap-focus.tsx'
export { Icon as vIcon } from './core/icon/icon.tsx'
export {
  ICON_TYPE,
  IconManager,
  IconManagerPlugin,
  iconSymbol,
  registerIcon,
  useIconManager,
} from './core/icon/icon-manager.ts'
export { iconify } from './core/icon/iconify.ts'
export { uuid } from './core/instance-id.ts'
export { Menu as vMenu } from './core/menu/menu.tsx'
export { MenuDivider as vMenuDivider } from './core/menu/menu-divider.tsx'
export { MenuGroup as vMenuGroup } from './core/menu/menu-group.tsx'
export { MenuItem as vMenuItem } from './core/menu/menu-item.tsx'
export { MenuSubmenu as vMenuSubmenu } from './core/menu/menu-submenu.tsx'
export { hasPopupContainer } from './core/popup/popup-container.ts'
export {
  PopupManager,
  PopupManagerPlugin,
  popupSymbol,
  usePopupManager,
} from './core/popup/popup-manager.ts'
export { Portal as vPortal } from './core/popup/portal.tsx'
export { PortalTarget as vPortalTarget } from './core/popup/portal-target.tsx'
export { inject, provide } from './core/provide.ts'
export * from './core/render/context.ts'
export * from './core/render/model.ts'
export { withWrap } from './core/render/with-wrap.ts'
export { Scrollbar as vScrollbar } from './core/scrollbar/scrollbar.tsx'
export { ScrollbarPlugin } from './core/scrollbar/scrollbar-plugin.ts'
export { VirtualScrollbar as vVirtualScrollbar } from './core/scrollbar/virtual-scrollbar.tsx'
export { RichText as vRichText } from './core/text/rich-text.ts'
export { stringKey } from './core/text/string-key.ts'
export { Popup as vPopup } from './core/tooltip/popup.tsx'
export { tooltip } from './core/tooltip/tooltip.ts'
export type { TooltipValue } from './core/tooltip/tooltip-options.ts'
export { Form as vForm } from './forms/form/form.tsx'
export { formComponent } from './forms/form/form-component.ts'
export { FormItem as vFormItem } from './forms/form/form-item.tsx'
export { FormMultipleItem as vFormMultipleItem } from './forms/form/form-multiple-item.tsx'
export { IncrementalFormMultipleItem as vIncrementalFormMultipleItem } from './forms/form/incremental-form-multiple-item.tsx'
export type { FormRules } from './forms/form/validation.ts'
export { Col as vCol } from './forms/grid/col.tsx'
export { Grid as vGrid } from './forms/grid/grid.tsx'
export { Row as vRow } from './forms/grid/row.tsx'
export {
  AbstractBlockFactory,
  type BrieflyBlock,
} from './forms/query-search/block-factory.ts'
export { joinEmptyToken, linkBlocks } from './forms/query-search/block-list.ts'
export { Block, Empty, Unknown } from './forms/query-search/blocks.ts'
export { Category, Operator, Value } from './forms/query-search/clause-blocks.ts'
export { Grammar } from './forms/query-search/grammar.ts'
export {
  BRACKET_TOKEN,
  Bracket,
  CLOSE_BRACKET,
  CONJUNCTIONS_TITLE,
  Conjunction,
  getBracketToken,
  isCloseBracket,
  isOpenBracket,
  OPEN_BRACKET,
} from './forms/query-search/joining-blocks.ts'
export {
  MULTIPLE_BRACKET_PATTERN,
  MULTIPLE_CLOSE_BRACKET,
  MULTIPLE_DELIMETER,
  MULTIPLE_OPEN_BRACKET,
} from './forms/query-search/list-text.ts'
export { DSLProcessor, type QueryNode } from './forms/query-search/query-processor.ts'
export { SemanticSearch as vSemanticSearch } from './forms/query-search/semantic-search.tsx'
export { SuggestionItem as vSuggestionItem } from './forms/query-search/suggestion-item.tsx'
export { toTextDecode } from './forms/query-search/tokenizer.ts'
export { DataViewList as vDataView, type ViewItem } from './panels/data-view/data-view.tsx'
export { DraggableResizable as vDraggableResizable } from './panels/draggable-resizable/draggable-resizable.tsx'
export { EditMenu as vEditMenu } from './panels/edit-menu/edit-menu.tsx'
export { EditMenuItem as vEditMenuItem } from './panels/edit-menu/edit-menu-item.tsx'
export { EmptyView as vEmptyView } from './panels/empty-view/empty-view.tsx'
export { ExpandableItem as vExpandableItem } from './panels/expandable-item/expandable-item.tsx'
export { InfoBoard as vInfoBoard } from './panels/info-board/info-board.tsx'
export { InfoMask as vInfoMask } from './panels/info-board/info-mask.tsx'
export { ModuleList as vModuleList } from './panels/module-list/module-list.tsx'
export { ModuleListDivider as vModuleListDivider } from './panels/module-list/module-list-divider.tsx'
export { ModuleListOption as vModuleListOption } from './panels/module-list/module-list-option.tsx'
export { ModuleListSection as vModuleListSection } from './panels/module-list/module-list-section.tsx'
export { OverflowText as vOverflowText } from './panels/overflow-text/overflow-text.tsx'
export { ProgressBar as vProgressBar } from './panels/progress-bar/progress-bar.tsx'
export { TabFooter as vTabFooter } from './panels/tabs/tab-footer.tsx'
export { TabPane as vTabPane } from './panels/tabs/tab-pane.tsx'
export { tabPaneProps } from './panels/tabs/tab-props.ts'
export { Tabs as vTabs } from './panels/tabs/tabs.tsx'
export {
  A as vA,
  Blockquote as vBlockquote,
  Code as vCode,
  Divider as vDivider,
  Header as vHeader,
  Hr as vHr,
  Li as vLi,
  List as vList,
  P as vP,
  Table as vTable,
  TypoText as vTypoText,
  TypoTip as vTypoTip,
} from './panels/typography/typography.tsx'
export * from './plugins.ts'
export {
  BreakpointManager,
  BreakpointManagerPlugin,
  breakpointSymbol,
  useBreakpointManager,
} from './services/breakpoint/breakpoint-manager.ts'
export { BREAKPOINTS, ORDERED } from './services/breakpoint/breakpoints.ts'
export { DoubleTapGesture } from './services/gesture/double-tap-gesture.ts'
export { Gesture } from './services/gesture/gesture.ts'
export {
  GestureManager,
  GestureManagerPlugin,
  gestureSymbol,
  useGestureManager,
} from './services/gesture/gesture-manager.ts'
export { LongPressGesture } from './services/gesture/long-press-gesture.ts'
export { SwipeGesture } from './services/gesture/swipe-gesture.ts'
export { Layout as vLayout } from './services/layout/layout.tsx'
export { C2_GRAPH, DEFAULT_GRAPH } from './services/layout/layout-graphs.ts'
export {
  LayoutManager,
  LayoutManagerPlugin,
  layoutSymbol,
  useLayoutManager,
} from './services/layout/layout-manager.ts'
export { VALID_LAYOUT_TYPE } from './services/layout/layout-types.ts'
export { Spin as vSpin } from './services/spin/spin.tsx'
export { SpinIcon as vSpinIcon } from './services/spin/spin-icon.tsx'
export { SpinInner as vSpinInner } from './services/spin/spin-inner.tsx'
export { i18nManager } from './services/text/text-manager.ts'
export {
  changeLangSymbol,
  getTextSymbol,
  i18nPlugin,
  managerSymbol,
  useI18n,
} from './services/text/text-plugin.ts'
export { Toast as vToast } from './services/toast/toast.tsx'
export { hydrate, useToast, vToastPlugin } from './services/toast/use-toast.ts'
export {
  TableCell as vTableCell,
  tableCellProps,
} from './tables/data-table/cells/table-cell.tsx'
export { DataTable as vDataTable } from './tables/data-table/data-table.tsx'
export { DRAG_ICON_SHOWN } from './tables/data-table/dragging/row-drag.ts'
export { SlideUpDown as vSlideUpDown } from './tables/data-table/groups/slide-up-down.tsx'
export type { TableColumn, TableRow } from './tables/data-table/table-types.ts'
export {
  DragDropManager,
  DragDropManagerPlugin,
  dragDropSymbol,
  useDragDropManager,
} from './tables/drag/drag-drop-manager.ts'
export { DragDropTarget } from './tables/drag/drag-drop-target.ts'
export { DragTarget as vDragTarget } from './tables/drag/drag-target.tsx'
export { DragZone } from './tables/drag/drag-zone.ts'
// Not the class `DragZone`, but the component that makes its child one.
export { DropArea as vDragZone } from './tables/drag/drop-area.tsx'
export { Ghost as vGhost } from './tables/drag/ghost.tsx'
export { Pagination as vPagination } from './tables/pagination/pagination.tsx'
export type { TreeNode } from './tables/tree-panel/tree-node.ts'
export { TreePanel as vTreePanel } from './tables/tree-panel/tree-panel.tsx'
export { AboutWindow as vAboutWindow } from './windows/about/about-window.tsx'
export { AboutWindowV2 as vAboutWindowV2 } from './windows/about/about-window-v2.tsx'
export {
  APP_INSTANCE_INJECT_SYMBOL,
  AppInstance as vAppInstance,
} from './windows/app/app-instance.ts'
export { AppWindow as vAppWindow, AppWindowName } from './windows/app/app-window.tsx'
export { AppWindowHeader as vAppWindowHeader } from './windows/app/app-window-header.tsx'
export { AppWizardWindow as vAppWizardWindow } from './windows/app/app-wizard-window.tsx'
export {
  PageListAppWindow as vPageListAppWindow,
  PageListModule as vPageListModule,
} from './windows/app/page-list-app-window.tsx'
export { AppBar as vAppBar } from './windows/app-bar/app-bar.tsx'
export { NavbarItem as vNavbarItem } from './windows/app-bar/navbar-item.tsx'
export { WindowDraggable as vWindowDraggable } from './windows/frame/window-draggable.tsx'
export {
  WindowHeader as vWindowHeader,
  WindowHeaderToolWrapper as vWindowHeaderToolWrapper,
} from './windows/frame/window-header.tsx'
export { WindowResizable as vWindowResizable } from './windows/frame/window-resizable.tsx'
export {
  useWindowManager,
  WindowManager,
  WindowManagerPlugin,
  windowSymbol,
} from './windows/manager/window-manager.ts'
export { MessageBoxWindow as vMessageBoxWindow } from './windows/message-box/message-box-window.tsx'
export { ModalListModule as vModalListModule } from './windows/modal/modal-list-module.tsx'
export { ModalWindow as vModalWindow, ModalWindowName } from './windows/modal/modal-window.tsx'
export { NotificationV2 as vNotificationV2 } from './windows/notify/notification-card.tsx'
export {
  NotifyContainer as vNotifyContainer,
  NotifyDefaultAlignment,
} from './windows/notify/notify-container.tsx'
export {
  NotifyManager,
  NotifyManagerPlugin,
  notifySymbol,
  useNotifyManager,
} from './windows/notify/notify-manager.ts'
export { NotifyType } from './windows/notify/notify-type.ts'
export {
  NOTIFICATION_INJECT_SYMBOL,
  Notification as vNotification,
} from './windows/notify/tray-notification.tsx'
export * from './windows/plugins.ts'
export { extWindowAdapter } from './windows/window/ext-window-adapter.ts'
export { toastOffset, Window as vWindow, WindowName } from './windows/window/window.ts'
export { MaskLayerType } from './windows/window/window-masks.ts'
export { Wizard as vWizard } from './windows/wizard/wizard.tsx'
export { WizardFooter as vWizardFooter } from './windows/wizard/wizard-footer.tsx'
export { WizardStep as vWizardStep } from './windows/wizard/wizard-step.tsx'
export { WizardWindow as vWizardWindow } from './windows/wizard/wizard-window.tsx'
