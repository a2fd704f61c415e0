/*
 * Gives the kit's icon names their values. A name with a drawing from arrows.ts or signs.ts gets
 * it wrapped by `drawIcon`; the others are set to `voidElement` and bring no drawing along.
 * Several names can share one drawing, so a change to the drawing shows under all of them, while a
 * change to one line here affects that name alone. Nothing is entered in the icon table by this
 * module: `findIcon` knows a name only after `registerIcon`.
 */
import { voidElement } from '../void-element.ts'
import { drawIcon } from './drawing.ts'
import {
  chevronDown,
  chevronFirst,
  chevronLast,
  chevronLeft,
  chevronLeftDouble,
  chevronRight,
  chevronRightDouble,
  chevronUp,
  triangleDown,
  triangleRight,
} from './drawings/arrows.ts'
import {
  clear,
  close,
  eye,
  eyeSlash,
  hamburger,
  minus,
  more,
  plus,
  search,
  tick,
} from './drawings/signs.ts'

/*
 * The kit's icons. Components enter those that they use under names of their own: `registerIcon`.
 * One export each, so that a page only carries the drawings that it shows.
 */

export const vIconAboutTickBlue = voidElement
/**
 * The exports set to `voidElement` are one and the same value. Comparing them can't tell one icon
 * from another; only the name under which a component registers them does.
 */
export const vIconAdjust = voidElement
export const vIconAdvancedFilter = voidElement
export const vIconAdvancedFilterHover = voidElement
export const vIconAdvancedFilterNormal = voidElement
export const vIconAdvancedFilterOn = voidElement
export const vIconAdvancedSearch = voidElement
export const vIconAdvancedSearchHover = voidElement
export const vIconAdvancedSearchNormal = voidElement
export const vIconAdvancedSearchOn = voidElement
export const vIconBetaLabelBlue = voidElement
export const vIconBreadcrumbSlash = voidElement
export const vIconBreadcrumbSlash1 = voidElement
export const vIconBtReturn = voidElement
/**
 * The mark before the call tells bundlers that it may be dropped when the export is unused.
 * Without it they would have to keep the call, and the drawing with it, on pages that never show
 * the icon. Plain references to `voidElement` need no such mark.
 */
export const vIconButtonArrowDown = /* @__PURE__ */ drawIcon(chevronDown)
export const vIconCalendar = voidElement
export const vIconCardIcnAxS = voidElement
export const vIconCardIcnJcbS = voidElement
export const vIconCardIcnMasterS = voidElement
export const vIconCardIcnOthersS = voidElement
export const vIconCardIcnRemittanceS = voidElement
export const vIconCardIcnSepaS = voidElement
export const vIconCardIcnUnionpayS = voidElement
export const vIconCardIcnVisaS = voidElement
/**
 * Each state of the checkbox has a name of its own, and so has each state of the radio button
 * further down. The state is thus part of the name to register, not a setting of one icon.
 */
export const vIconCheckbox = voidElement
export const vIconCheckboxCheckedDisable = voidElement
export const vIconCheckboxCheckedError = voidElement
export const vIconCheckboxCheckedHover = voidElement
export const vIconCheckboxCheckedNormal = voidElement
export const vIconCheckboxIndeterminateDisable = voidElement
export const vIconCheckboxIndeterminateError = voidElement
export const vIconCheckboxIndeterminateHover = voidElement
export const vIconCheckboxIndeterminateNormal = voidElement
export const vIconCheckboxUncheckedDisable = voidElement
export const vIconCheckboxUncheckedError = voidElement
export const vIconCheckboxUncheckedHover = voidElement
export const vIconCheckboxUncheckedNormal = voidElement
/**
 * Five names stand for this chevron: this one and those of the button, the data view, the
 * expanding table and the input steppers. Edit `chevronDown` only if all five should change.
 */
export const vIconChevronDown = /* @__PURE__ */ drawIcon(chevronDown)
export const vIconChevronFirst = /* @__PURE__ */ drawIcon(chevronFirst)
export const vIconChevronLast = /* @__PURE__ */ drawIcon(chevronLast)
export const vIconChevronLeft = /* @__PURE__ */ drawIcon(chevronLeft)
export const vIconChevronLeftDouble = /* @__PURE__ */ drawIcon(chevronLeftDouble)
export const vIconChevronRight = /* @__PURE__ */ drawIcon(chevronRight)
export const vIconChevronRightDouble = /* @__PURE__ */ drawIcon(chevronRightDouble)
/**
 * Shared as well, with the upward names of the data view, the expanding table and the input
 * steppers. Keep each pair on matching drawings, so that nothing jumps when up and down are
 * swapped.
 */
export const vIconChevronUp = /* @__PURE__ */ drawIcon(chevronUp)
/**
 * Its white cross is a colour of its own. Painted as a background it therefore doesn't follow the
 * colour of the text, as `vIconLabelRemove` with its plain cross does.
 */
export const vIconClear = /* @__PURE__ */ drawIcon(clear)
export const vIconColorPickerTransparentBg = voidElement
export const vIconColorReset = voidElement
export const vIconCopy = voidElement
export const vIconCut = voidElement
export const vIconDataviewChevronDown = /* @__PURE__ */ drawIcon(chevronDown)
export const vIconDataviewChevronUp = /* @__PURE__ */ drawIcon(chevronUp)
export const vIconDelete = voidElement
export const vIconEdit = voidElement
/**
 * The same three dots in a row as `vIconMore`; the upright and narrow variants in signs.ts aren't
 * used here.
 */
export const vIconEditMenuMore = /* @__PURE__ */ drawIcon(more)
export const vIconEmptyDefault = voidElement
export const vIconError = voidElement
export const vIconExpandTableChevronDown = /* @__PURE__ */ drawIcon(chevronDown)
export const vIconExpandTableChevronUp = /* @__PURE__ */ drawIcon(chevronUp)
export const vIconExpandTableHdd = voidElement
/**
 * Both eyes reach from 1.5 to 14.5 across the grid, so a button that swaps them keeps its picture
 * in place.
 */
export const vIconEye = /* @__PURE__ */ drawIcon(eye)
export const vIconEyeSlash = /* @__PURE__ */ drawIcon(eyeSlash)
export const vIconFilter = voidElement
export const vIconFolder = voidElement
export const vIconFolder1 = voidElement
export const vIconHamburger = /* @__PURE__ */ drawIcon(hamburger)
export const vIconHome = voidElement
export const vIconInfo = voidElement
export const vIconInputSteppersDown = /* @__PURE__ */ drawIcon(chevronDown)
export const vIconInputSteppersUp = /* @__PURE__ */ drawIcon(chevronUp)
/**
 * A filled or lined look is decided by the drawing, not here: this name uses `triangleDown`, as do
 * the tree's arrow and `vIconTriangleDown`.
 */
export const vIconLabelDropdown = /* @__PURE__ */ drawIcon(triangleDown)
/**
 * One cross serves labels, toasts and window tools.
 */
export const vIconLabelRemove = /* @__PURE__ */ drawIcon(close)
export const vIconLogoStorage = voidElement
export const vIconMinus = /* @__PURE__ */ drawIcon(minus)
/**
 * The same drawing as `vIconMinus`, not `minusSmall`: any difference in size has to come from
 * where the icon is used. The same goes for `vIconPlusS`.
 */
export const vIconMinusS = /* @__PURE__ */ drawIcon(minus)
export const vIconMore = /* @__PURE__ */ drawIcon(more)
export const vIconNormal = voidElement
export const vIconNotifyTrayIconImportant = voidElement
export const vIconNotifyTrayIconSuggestion = voidElement
export const vIconNotifyTrayIconTips = voidElement
export const vIconOverview = voidElement
export const vIconPaintBucket = voidElement
export const vIconPen = voidElement
export const vIconPlus = /* @__PURE__ */ drawIcon(plus)
export const vIconPlusS = /* @__PURE__ */ drawIcon(plus)
export const vIconProcessing = voidElement
export const vIconRadio = voidElement
export const vIconRadioSelectedDisable = voidElement
export const vIconRadioSelectedError = voidElement
export const vIconRadioSelectedHover = voidElement
export const vIconRadioSelectedNormal = voidElement
export const vIconRadioUnselectedDisable = voidElement
export const vIconRadioUnselectedError = voidElement
export const vIconRadioUnselectedHover = voidElement
export const vIconRadioUnselectedNormal = voidElement
export const vIconRefresh = voidElement
export const vIconScheduleTableColorClear = voidElement
export const vIconSearch = /* @__PURE__ */ drawIcon(search)
export const vIconSettings = voidElement
export const vIconSort = voidElement
export const vIconStatusError = voidElement
export const vIconStatusInfo = voidElement
export const vIconStatusNormal = voidElement
export const vIconStatusProcessing = voidElement
export const vIconStatusWarning = voidElement
/**
 * Shares `triangleRight` with the closed arrow of the tree.
 */
export const vIconSubmenuTriangleRight = /* @__PURE__ */ drawIcon(triangleRight)
export const vIconTableDraggableL = voidElement
export const vIconTableDraggableS = voidElement
export const vIconTableHeaderMenu = voidElement
export const vIconTableSortDown = voidElement
export const vIconTableSortUp = voidElement
export const vIconTick = /* @__PURE__ */ drawIcon(tick)
export const vIconToastClose = /* @__PURE__ */ drawIcon(close)
export const vIconTreeArrowDown = /* @__PURE__ */ drawIcon(triangleDown)
export const vIconTreeArrowRight = /* @__PURE__ */ drawIcon(triangleRight)
export const vIconTriangleDown = /* @__PURE__ */ drawIcon(triangleDown)
export const vIconViewList = voidElement
export const vIconViewThumbnail = voidElement
export const vIconViewTile = voidElement
export const vIconWarning = voidElement
export const vIconWhitetip = voidElement
export const vIconWhitetipSmall = voidElement
export const vIconWhitetipSmallWhite = voidElement
/**
 * Of the window tools, this is the one with a drawing; the other four are `voidElement`.
 */
export const vIconWintoolClose = /* @__PURE__ */ drawIcon(close)
export const vIconWintoolFullscreen = voidElement
export const vIconWintoolHelp = voidElement
export const vIconWintoolMinimize = voidElement
export const vIconWintoolUnfullscreen = voidElement
