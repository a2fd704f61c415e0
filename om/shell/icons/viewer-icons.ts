/*
 * Pairs the viewer's icon names with their drawing components and turns the pairs into a list of
 * records. The names are written as the keys of an object literal, so TypeScript rejects a name
 * given twice. The list is built once, when the module is first loaded, and keeps the order in
 * which the names are written.
 */
import type { NamedIcon } from '#kit/core/icon/icon-manager.ts'
import * as drawings from './drawings.ts'

/**
 * The keys are looked up as plain strings, so a renamed key has to be renamed wherever it is asked
 * for. The entry 'icn-alert', for one, becomes { name: 'icn-alert', component:
 * drawings.vIconIcnAlert }.
 */
const icons = {
  'btn-icn-back': drawings.vIconBtnIcnBack,
  'btn-icn-next': drawings.vIconBtnIcnNext,
  'dp-sub-menu-arrow': drawings.vIconDpSubMenuArrow,
  'icn-alert': drawings.vIconIcnAlert,
  'icn-backto': drawings.vIconIcnBackto,
  'icn-close': drawings.vIconIcnClose,
  'icn-cursor-arrow': drawings.vIconIcnCursorArrow,
  'icn-cursor-hand-tool': drawings.vIconIcnCursorHandTool,
  'icn-download': drawings.vIconIcnDownload,
  'icn-edit': drawings.vIconIcnEdit,
  'icn-info': drawings.vIconIcnInfo,
  'icn-lock': drawings.vIconIcnLock,
  'icn-more': drawings.vIconIcnMore,
  'icn-open-in-new-tab': drawings.vIconIcnOpenInNewTab,
  'icn-preview': drawings.vIconIcnPreview,
  'icn-print': drawings.vIconIcnPrint,
  'icn-rotate-clockwise': drawings.vIconIcnRotateClockwise,
  'icn-rotate-counter-clockwise': drawings.vIconIcnRotateCounterClockwise,
  'icn-search': drawings.vIconIcnSearch,
  'icn-search-close': drawings.vIconIcnSearchClose,
  'icn-search-next': drawings.vIconIcnSearchNext,
  'icn-search-prev': drawings.vIconIcnSearchPrev,
  'icn-share': drawings.vIconIcnShare,
  'icn-sheet-back': drawings.vIconIcnSheetBack,
  'icn-sheet-first': drawings.vIconIcnSheetFirst,
  'icn-sheet-last': drawings.vIconIcnSheetLast,
  'icn-sheet-next': drawings.vIconIcnSheetNext,
  'icn-unlock': drawings.vIconIcnUnlock,
  'icn-zoomin': drawings.vIconIcnZoomin,
  'icn-zoomout': drawings.vIconIcnZoomout,
}

/** The viewer's own icons, for the kit's icon component to find by name. */
export const viewerIcons: readonly NamedIcon[] = Object.entries(icons).map(([name, component]) => ({
  name,
  component,
}))
