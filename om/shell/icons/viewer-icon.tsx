/*
 * Gives the drawings their names and hands them out in two ways: as a list for the kit's icon
 * component and as a component for direct use. Both, and the type of the names, derive from the
 * one table, so a new entry there is enough for all of them.
 */
import type { FunctionalComponent } from 'vue'
import type { NamedIcon } from '#kit/core/icon/icon-manager.ts'
import {
  vIconBtnIcnBack,
  vIconBtnIcnNext,
  vIconDpSubMenuArrow,
  vIconIcnAlert,
  vIconIcnBackto,
  vIconIcnClose,
  vIconIcnCursorArrow,
  vIconIcnCursorHandTool,
  vIconIcnDownload,
  vIconIcnEdit,
  vIconIcnInfo,
  vIconIcnLock,
  vIconIcnMore,
  vIconIcnOpenInNewTab,
  vIconIcnPreview,
  vIconIcnPrint,
  vIconIcnRotateClockwise,
  vIconIcnRotateCounterClockwise,
  vIconIcnSearch,
  vIconIcnSearchClose,
  vIconIcnSearchNext,
  vIconIcnSearchPrev,
  vIconIcnShare,
  vIconIcnSheetBack,
  vIconIcnSheetFirst,
  vIconIcnSheetLast,
  vIconIcnSheetNext,
  vIconIcnUnlock,
  vIconIcnZoomin,
  vIconIcnZoomout,
} from './drawings.ts'

/**
 * Object.entries turns the keys into plain strings, so whoever looks an icon up through the list
 * gets no compile error when a key is renamed. Users of ViewerIcon do.
 */
const icons = {
  'btn-icn-back': vIconBtnIcnBack,
  'btn-icn-next': vIconBtnIcnNext,
  'dp-sub-menu-arrow': vIconDpSubMenuArrow,
  'icn-alert': vIconIcnAlert,
  'icn-backto': vIconIcnBackto,
  'icn-close': vIconIcnClose,
  'icn-cursor-arrow': vIconIcnCursorArrow,
  'icn-cursor-hand-tool': vIconIcnCursorHandTool,
  'icn-download': vIconIcnDownload,
  'icn-edit': vIconIcnEdit,
  'icn-info': vIconIcnInfo,
  'icn-lock': vIconIcnLock,
  'icn-more': vIconIcnMore,
  'icn-open-in-new-tab': vIconIcnOpenInNewTab,
  'icn-preview': vIconIcnPreview,
  'icn-print': vIconIcnPrint,
  'icn-rotate-clockwise': vIconIcnRotateClockwise,
  'icn-rotate-counter-clockwise': vIconIcnRotateCounterClockwise,
  'icn-search': vIconIcnSearch,
  'icn-search-close': vIconIcnSearchClose,
  'icn-search-next': vIconIcnSearchNext,
  'icn-search-prev': vIconIcnSearchPrev,
  'icn-share': vIconIcnShare,
  'icn-sheet-back': vIconIcnSheetBack,
  'icn-sheet-first': vIconIcnSheetFirst,
  'icn-sheet-last': vIconIcnSheetLast,
  'icn-sheet-next': vIconIcnSheetNext,
  'icn-unlock': vIconIcnUnlock,
  'icn-zoomin': vIconIcnZoomin,
  'icn-zoomout': vIconIcnZoomout,
} as const

export type ViewerIconName = keyof typeof icons

/** The viewer's own icons, for the kit's icon component to find by name. */
export const viewerIcons: readonly NamedIcon[] = Object.entries(icons).map(([name, component]) => ({
  name,
  component,
}))

/** One of the viewer's icons, in the colour of the text around it. */
export const ViewerIcon: FunctionalComponent<{ name: ViewerIconName }> = ({ name }) => {
  // The type is all that guards this: a name from outside the table would give undefined here.
  const Drawn = icons[name]
  return <Drawn stroke-linecap="round" stroke-linejoin="round" />
}
// Without declared props, Vue hands a functional component all attributes as props and passes only
// class, style and listeners on to its root. Declaring "name" lets the rest, such as a width,
// reach the drawing too.
ViewerIcon.props = ['name']
