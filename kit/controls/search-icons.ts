import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import {
  vIconAdjust,
  vIconAdvancedFilter,
  vIconAdvancedSearch,
  vIconFilter,
  vIconSearch,
} from '#kit/core/icon/icon-registry.ts'

/*
 * The icons by which fields say that they search or filter, and that they have a panel with finer
 * settings.
 */
registerIcon('select-search', vIconSearch)
registerIcon('select-filter', vIconFilter)
registerIcon('select-adjust', vIconAdjust)
registerIcon('select-advanced-search', vIconAdvancedSearch)
registerIcon('select-advanced-filter', vIconAdvancedFilter)
