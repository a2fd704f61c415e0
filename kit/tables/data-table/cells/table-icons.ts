/*
 * Registers the table's icons by name as a side effect of being imported, so a module that draws
 * one by name imports this without taking anything from it.
 */
import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import {
  vIconChevronDown,
  vIconChevronUp,
  vIconExpandTableChevronDown,
  vIconExpandTableChevronUp,
  vIconTableDraggableS,
  vIconTableHeaderMenu,
  vIconTableSortDown,
  vIconTableSortUp,
} from '#kit/core/icon/icon-registry.ts'

registerIcon('data-table-header-menu', vIconTableHeaderMenu)
registerIcon('data-table-draggable-s', vIconTableDraggableS)
registerIcon('data-table-expand-up', vIconExpandTableChevronUp)
registerIcon('data-table-expand-down', vIconExpandTableChevronDown)
registerIcon('data-table-sort-up', vIconTableSortUp)
registerIcon('data-table-sort-down', vIconTableSortDown)
// These two names and the two after them share the same pair of drawings.
registerIcon('data-table-mobile-chevron-up', vIconChevronUp)
registerIcon('data-table-mobile-chevron-down', vIconChevronDown)
registerIcon('data-table-chevron-up', vIconChevronUp)
registerIcon('data-table-chevron-down', vIconChevronDown)
