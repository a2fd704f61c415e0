/*
 * Gives a workbook that is only read its features, with the bulk of their code behind dynamic
 * imports. `createViewerFeatures` makes pivot tables directly, while everything under `later`
 * waits until it is asked for. The loaders there all go through the one `PartLoader`, each under a
 * part name. The checks for plain formats and computing rules load nothing, so they can be
 * answered from the sheet's data before any part is fetched.
 */
import { isList } from '#common/is-list.ts'
import type { NeededScripts } from '#common/text/characters/script-rules.ts'
import { PlainFormats } from '../../features/conditional-formats/plain-formats.ts'
import { needsFormulas } from '../../features/validation/needs-formulas.ts'
import type { ValidationJson } from '../../features/validation/validation-json.ts'
import type { SheetPluginClass } from '../../model/plugin/sheet-plugin.ts'
import type {
  LaterFeatures,
  SheetSection,
  WorkbookFeatures,
} from '../../model/workbook/features.ts'
import type { Workbook } from '../../model/workbook/workbook.ts'
import { ShownPivotTables } from '../../pivot/shown/shown-pivot-tables.ts'
import type { PartLoader } from './part-loader.ts'

/** Each loads with the first workbook that has something for it. */
const pluginLoaders: Readonly<Record<SheetSection, () => Promise<SheetPluginClass>>> = {
  filter: async () => (await import('../../features/filters/filter-plugin.ts')).FilterPlugin,
  cfs: async () =>
    (await import('../../features/conditional-formats/conditional-format-plugin.ts'))
      .ConditionalFormatPlugin,
  drawing: async () =>
    (await import('../../features/drawings/chart-expiry-drawing-plugin.ts'))
      .ChartExpiryDrawingPlugin,
  validation: async () =>
    (await import('../../features/validation/validation-plugin.ts')).ValidationPlugin,
}

/**
 * `hasComputingRules` is true when a non-empty `cfs` list can't be read as plain formats, or when
 * some validation rule needs formulas. Null rules are skipped, so an empty `cfs` with `validation`
 * of `{ a: null }` gives false.
 */
function createLater(parts: PartLoader): LaterFeatures<Workbook> {
  return {
    readPlainFormats: sheet => PlainFormats.read(sheet),
    hasComputingRules({ cfs, validation }, findName) {
      const rules = Object.values(validation ?? {}) as readonly (ValidationJson | null)[]
      return (
        (isList(cfs) && cfs.length > 0 && !PlainFormats.read({ cfs })) ||
        rules.some(rule => rule && needsFormulas(rule, findName))
      )
    },
    // The section is both the part's name and the key of its loader. The loader is passed
    // uncalled, so its import starts only when `parts` runs it.
    loadPlugin: section => parts.load(section, pluginLoaders[section]),
    loadFormulas: () =>
      parts.load('formulas', async () => {
        const { FormulaPlugin, WorkbookFormulas } = await import('./formulas.ts')
        const createFormulas = (workbook: Workbook) => new WorkbookFormulas(workbook)
        return { createFormulas, Plugin: FormulaPlugin }
      }),
    loadFunctions: hasFileFormulas =>
      parts.load('functions', async () =>
        hasFileFormulas
          ? (await import('../../formula/functions/files/file-language.ts')).fileLanguage
          : (await import('../../formula/functions/language.ts')).language,
      ),
  }
}

/** Of workbooks that are only read. */
export function createViewerFeatures(
  parts: PartLoader,
  scripts: NeededScripts,
): WorkbookFeatures<Workbook> {
  return {
    scripts,
    createPivotTables: workbook => new ShownPivotTables(workbook),
    later: createLater(parts),
  }
}
