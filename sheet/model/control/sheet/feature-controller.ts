/*
 * Offers a sheet's feature operations in one class and takes most parameter types straight from
 * the plugins' own signatures. Such a method gathers its arguments into a list typed by Args,
 * looks the plugin up by name on the inherited sheet and spreads the list into the operation, so a
 * changed plugin signature reaches the callers without an edit here. Links go to the sheet's
 * hyperlink model instead, and the two autofill methods spell out their parameters, as they take a
 * range apart first. Nothing is stored between calls, and no argument is checked at run time.
 */
import type { SheetRange } from '../../../range/sheet-range.ts'
import type { FillData, FillDirection, FilledFormat } from '../../plugin/editing-plugins.ts'
import type { LinkContent } from '../../plugin/hyperlink.ts'
import type { PluginName, SheetPlugins } from '../../plugin/sheet-plugins.ts'
import { StyleSetter } from '../../style/style-setter.ts'
import type { HyperlinkJson } from '../../workbook/snapshot.ts'

/** What the plugin's operation takes. */
type Args<
  Name extends PluginName,
  Operation extends keyof SheetPlugins[Name],
> = SheetPlugins[Name][Operation] extends (...args: infer List) => unknown ? List : never

/** Hands each operation on to the plugin of its feature. Without the plugin nothing happens. */
export class FeatureController extends StyleSetter {
  /**
   * The list type keeps the plugin's optional parameters optional, so a caller may leave out here
   * whatever it may leave out there. Both names given to Args must match the lookup and the call
   * in the body, or the spread would be checked against another operation's parameters.
   */
  resizeRow(...args: Args<'orliManualRowResize', 'applyResizeChange'>): void {
    this.sheet.getPlugin('orliManualRowResize')?.applyResizeChange(...args)
  }

  /**
   * Differs from resizeRow only in the plugin's name, as the operation is called the same in both;
   * that name has to be changed in the type and in the body together.
   */
  resizeColumn(...args: Args<'orliManualColumnResize', 'applyResizeChange'>): void {
    this.sheet.getPlugin('orliManualColumnResize')?.applyResizeChange(...args)
  }

  fixedRow(...args: Args<'orliFreezeBar', 'fixedRow'>): void {
    this.sheet.getPlugin('orliFreezeBar')?.fixedRow(...args)
  }

  fixedCol(...args: Args<'orliFreezeBar', 'fixedCol'>): void {
    this.sheet.getPlugin('orliFreezeBar')?.fixedCol(...args)
  }

  hideRows(...args: Args<'orliHideRowCol', 'hideRows'>): void {
    this.sheet.getPlugin('orliHideRowCol')?.hideRows(...args)
  }

  showRows(...args: Args<'orliHideRowCol', 'showRows'>): void {
    this.sheet.getPlugin('orliHideRowCol')?.showRows(...args)
  }

  hideCols(...args: Args<'orliHideRowCol', 'hideCols'>): void {
    this.sheet.getPlugin('orliHideRowCol')?.hideCols(...args)
  }

  showCols(...args: Args<'orliHideRowCol', 'showCols'>): void {
    this.sheet.getPlugin('orliHideRowCol')?.showCols(...args)
  }

  moveRow(...args: Args<'orliManualMove', 'moveRow'>): void {
    this.sheet.getPlugin('orliManualMove')?.moveRow(...args)
  }

  moveCol(...args: Args<'orliManualMove', 'moveCol'>): void {
    this.sheet.getPlugin('orliManualMove')?.moveCol(...args)
  }

  applyRowOrder(...args: Args<'orliSort', 'applyRowOrder'>): void {
    this.sheet.getPlugin('orliSort')?.applyRowOrder(...args)
  }

  createFilter(...args: Args<'orliFilter', 'createFilter'>): void {
    this.sheet.getPlugin('orliFilter')?.createFilter(...args)
  }

  /**
   * Without the plugin the optional chain gives undefined, which is turned into false to keep the
   * result a boolean. Apart from this method and disableFilter, the operations here drop whatever
   * the plugin returns.
   */
  enableFilter(...args: Args<'orliFilter', 'enableFilter'>): boolean {
    return this.sheet.getPlugin('orliFilter')?.enableFilter(...args) ?? false
  }

  disableFilter(...args: Args<'orliFilter', 'disableFilter'>): boolean {
    return this.sheet.getPlugin('orliFilter')?.disableFilter(...args) ?? false
  }

  updateFilterRange(...args: Args<'orliFilter', 'updateFilterRange'>): void {
    this.sheet.getPlugin('orliFilter')?.updateFilterRange(...args)
  }

  setFilter(...args: Args<'orliFilter', 'setFilter'>): void {
    this.sheet.getPlugin('orliFilter')?.setFilter(...args)
  }

  createFilterView(...args: Args<'orliFilter', 'createFilterView'>): void {
    this.sheet.getPlugin('orliFilter')?.createFilterView(...args)
  }

  enableFilterView(...args: Args<'orliFilter', 'enableFilterView'>): void {
    this.sheet.getPlugin('orliFilter')?.enableFilterView(...args)
  }

  disableFilterView(...args: Args<'orliFilter', 'disableFilterView'>): void {
    this.sheet.getPlugin('orliFilter')?.disableFilterView(...args)
  }

  setFilterViewCondition(...args: Args<'orliFilter', 'setFilterViewCondition'>): void {
    this.sheet.getPlugin('orliFilter')?.setFilterViewCondition(...args)
  }

  updateFilterViewRange(...args: Args<'orliFilter', 'updateFilterViewRange'>): void {
    this.sheet.getPlugin('orliFilter')?.updateFilterViewRange(...args)
  }

  updateFilterViewName(...args: Args<'orliFilter', 'updateFilterViewName'>): void {
    this.sheet.getPlugin('orliFilter')?.updateFilterViewName(...args)
  }

  setActiveFilterView(...args: Args<'orliFilter', 'setActiveFilterView'>): void {
    this.sheet.getPlugin('orliFilter')?.setActiveFilterView(...args)
  }

  /**
   * The plugin's name for the operation is expandRangeByData, so Args has to be given that name
   * and not this method's.
   */
  expandFilterRange(...args: Args<'orliFilter', 'expandRangeByData'>): void {
    this.sheet.getPlugin('orliFilter')?.expandRangeByData(...args)
  }

  addValidRange(...args: Args<'orliValidation', 'addValidRange'>): void {
    this.sheet.getPlugin('orliValidation')?.addValidRange(...args)
  }

  createValidation(...args: Args<'orliValidation', 'createValidation'>): void {
    this.sheet.getPlugin('orliValidation')?.createValidation(...args)
  }

  removeValidation(...args: Args<'orliValidation', 'removeValidation'>): void {
    this.sheet.getPlugin('orliValidation')?.removeValidation(...args)
  }

  addCf(...args: Args<'orliConditionalFormat', 'addCf'>): void {
    this.sheet.getPlugin('orliConditionalFormat')?.addCf(...args)
  }

  removeCf(...args: Args<'orliConditionalFormat', 'removeCf'>): void {
    this.sheet.getPlugin('orliConditionalFormat')?.removeCf(...args)
  }

  updateCfRanges(...args: Args<'orliConditionalFormat', 'updateCfRanges'>): void {
    this.sheet.getPlugin('orliConditionalFormat')?.updateCfRanges(...args)
  }

  insertImage(...args: Args<'orliDrawingController', 'insertImage'>): void {
    this.sheet.getPlugin('orliDrawingController')?.insertImage(...args)
  }

  resizeImage(...args: Args<'orliDrawingController', 'resizeImage'>): void {
    this.sheet.getPlugin('orliDrawingController')?.resizeImage(...args)
  }

  removeImage(...args: Args<'orliDrawingController', 'removeImage'>): void {
    this.sheet.getPlugin('orliDrawingController')?.removeImage(...args)
  }

  insertChart(...args: Args<'orliDrawingController', 'insertChart'>): void {
    this.sheet.getPlugin('orliDrawingController')?.insertChart(...args)
  }

  removeChart(...args: Args<'orliDrawingController', 'removeChart'>): void {
    this.sheet.getPlugin('orliDrawingController')?.removeChart(...args)
  }

  resizeChart(...args: Args<'orliDrawingController', 'resizeChart'>): void {
    this.sheet.getPlugin('orliDrawingController')?.resizeChart(...args)
  }

  adjustChart(...args: Args<'orliDrawingController', 'adjustChart'>): void {
    this.sheet.getPlugin('orliDrawingController')?.adjustChart(...args)
  }

  /**
   * The compiler holds callers to the plugin's parameters, but at run time the spread passes on
   * every value it is given, even more than the plugin declares.
   */
  setChartConfig(...args: Args<'orliDrawingController', 'setChartConfig'>): void {
    this.sheet.getPlugin('orliDrawingController')?.setChartConfig(...args)
  }

  modifyDrawingsByInsertRowCol(
    ...args: Args<'orliDrawingController', 'modifyDrawingsByInsertRowCol'>
  ): void {
    this.sheet.getPlugin('orliDrawingController')?.modifyDrawingsByInsertRowCol(...args)
  }

  /** Apps know it by this name, unlike its two neighbours without an "s". */
  modifyDrawingByRemoveRowCol(
    ...args: Args<'orliDrawingController', 'modifyDrawingsByRemoveRowCol'>
  ): void {
    // The plugin's method does have the "s", so the type above and this call must both use the
    // plugin's spelling.
    this.sheet.getPlugin('orliDrawingController')?.modifyDrawingsByRemoveRowCol(...args)
  }

  /**
   * In this class moveRow and moveCol call only orliManualMove; this call to the drawing plugin is
   * separate from them.
   */
  modifyDrawingsByMoveRowCol(
    ...args: Args<'orliDrawingController', 'modifyDrawingsByMoveRowCol'>
  ): void {
    this.sheet.getPlugin('orliDrawingController')?.modifyDrawingsByMoveRowCol(...args)
  }

  groupRows(...args: Args<'orliGroup', 'groupRows'>): void {
    this.sheet.getPlugin('orliGroup')?.groupRows(...args)
  }

  groupCols(...args: Args<'orliGroup', 'groupCols'>): void {
    this.sheet.getPlugin('orliGroup')?.groupCols(...args)
  }

  ungroupRows(...args: Args<'orliGroup', 'ungroupRows'>): void {
    this.sheet.getPlugin('orliGroup')?.ungroupRows(...args)
  }

  ungroupCols(...args: Args<'orliGroup', 'ungroupCols'>): void {
    this.sheet.getPlugin('orliGroup')?.ungroupCols(...args)
  }

  updateGroup(...args: Args<'orliGroup', 'updateGroup'>): void {
    this.sheet.getPlugin('orliGroup')?.updateGroup(...args)
  }

  setCollapse(...args: Args<'orliGroup', 'setCollapse'>): void {
    this.sheet.getPlugin('orliGroup')?.setCollapse(...args)
  }

  /**
   * Args only looks among the plugins in SheetPlugins, and the hyperlink model isn't fetched as
   * one of them, so the parameter's type is written out. The link is handed over whatever plugins
   * the sheet has.
   */
  addInternalLink(json: HyperlinkJson): void {
    this.sheet.getHyperlinkModel().addInternalLink(json)
  }

  updateInternalLink(json: LinkContent): void {
    this.sheet.getHyperlinkModel().updateInternalLink(json)
  }

  removeInternalLink(linkId: string): void {
    this.sheet.getHyperlinkModel().removeInternalLink(linkId)
  }

  /**
   * The plugin wants two corners, so the range is taken apart and both go on as they stand,
   * without the normalize step that moveRange does first. A range from row 2 to row 5 arrives as
   * corners with rows 2 and 5; if it held them the other way round, they would stay so.
   */
  populateAutofillData(
    { from, to }: SheetRange,
    data: FillData,
    direction?: FillDirection,
    source?: string,
  ): void {
    // Values are matched by position: a caller with a source but no direction has to pass
    // undefined for the direction, or the source would land in its place.
    this.sheet.getPlugin('orliAutofill')?.populateAutofillData(from, to, data, direction, source)
  }

  /**
   * Takes the range apart as populateAutofillData does, with the format in the place of the data.
   * The plugin's operation is called fillNumberFormat.
   */
  autofillNumberFormat(
    { from, to }: SheetRange,
    code: FilledFormat,
    direction?: FillDirection,
    source?: string,
  ): void {
    this.sheet.getPlugin('orliAutofill')?.fillNumberFormat(from, to, code, direction, source)
  }
}
