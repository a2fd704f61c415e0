import { FormulaItemBase } from '../../formula/depend/formula-item-base.ts'
import { error as brokenFormula } from '../../formula/syntax/error-values.ts'
import type { PlacedRef } from '../../formula/syntax/references.ts'
import type { LinkedWorkbook } from '../../model/control/links/external-workbook.ts'
import type { RuleController } from '../../model/control/protection/rule-controller.ts'
import type { CellEntry, CommandRecord } from '../commands/command-record.ts'
import type { ReplaceQuery, SearchQuery } from '../search/search-query.ts'
import type { SheetSearch } from '../search/sheet-search.ts'
import { SheetQueries } from './sheet-queries.ts'

type Rules = RuleController

/** What those who edit ask about formulas, about links to other workbooks, and about their rights. */
export class WorkbookQueries extends SheetQueries {
  get #rules(): Rules {
    return this.getWorkbook().getController().ruleController
  }

  async validateRuleCommand(...args: Parameters<Rules['validateRuleCommand']>) {
    return this.#rules.validateRuleCommand(...args)
  }

  async checkProtectRefRange(...args: Parameters<Rules['checkProtectRefRange']>) {
    return this.#rules.checkProtectRefRange(...args)
  }

  async checkProtectedWorksheets(...args: Parameters<Rules['checkProtectedWorksheets']>) {
    return this.#rules.checkProtectedWorksheets(...args)
  }

  async checkProtectedCoords(...args: Parameters<Rules['checkProtectedCoords']>) {
    return this.#rules.checkProtectedCoords(...args)
  }

  async checkProtectedInsertable(...args: Parameters<Rules['checkProtectedInsertable']>) {
    return this.#rules.checkProtectedInsertable(...args)
  }

  /** Whether the rules let all of a record pass */
  async checkCommand(
    record: CommandRecord,
    uid: number,
    gids: readonly number[],
    canOrganize: boolean,
  ): Promise<boolean> {
    return this.#rules.validateCommand(record, uid, gids, canOrganize)
  }

  #search(id: string): SheetSearch | undefined {
    return this.sheet(id)?.getPlugin('orliSearch') as SheetSearch | undefined
  }

  /** What an earlier search has marked goes with its end, on every sheet. */
  async setSearching(isSearching: boolean): Promise<void> {
    for (const { sheetId } of this.getWorkbook().listSheets()) {
      this.#search(sheetId)?.setSearching(isSearching)
    }
  }

  /** An earlier search may have gone through others, which lose their marks. */
  async searchAll(ids: readonly string[], query: SearchQuery): Promise<void> {
    for (const { sheetId } of this.getWorkbook().listSheets()) {
      if (!ids.includes(sheetId)) this.#search(sheetId)?.setSearching(false)
    }
    await Promise.all(ids.map(id => this.#search(id)?.search(query)))
  }

  /** For the cell that the search was moved to last */
  async getReplaceChanges(id: string, query: ReplaceQuery): Promise<readonly CellEntry[]> {
    return this.#search(id)?.getReplaceChanges(query) ?? []
  }

  async getReplaceAllChanges(ids: readonly string[], query: ReplaceQuery) {
    const list = async (id: string) => {
      const changes = await this.#search(id)?.getReplaceAllChanges(query)
      return [id, changes ?? []] as const
    }
    return Promise.all(ids.map(list))
  }

  /** Works a formula out without putting it into a cell. */
  async previewFormula(formula: string, sheetId: string) {
    const item = new FormulaItemBase()
    const { error, result } = this.#evaluate(formula, sheetId, item)
    const value = Array.isArray(result) ? null : (error ?? result)
    return { result: value, nfId: item.nfId, isLink: item.isLink() }
  }

  async validateFormula(formula: string, sheetId: string): Promise<boolean> {
    return this.#evaluate(formula, sheetId, new FormulaItemBase()).error !== brokenFormula
  }

  async parseRange(text: string, sheetId: string): Promise<PlacedRef | null> {
    const item = new FormulaItemBase()
    return this.getWorkbook().getFormulaParser().parseRange(text, { sheetId, item })
  }

  #evaluate(formula: string, sheetId: string, item: FormulaItemBase) {
    const text = formula.replace(/^=/, '')
    return this.getWorkbook().getFormulaParser().exec(text, { sheetId, item })
  }

  async listExternalLinkIds(): Promise<readonly string[]> {
    return this.getWorkbook().getExternalManager().listLinkIds()
  }

  /** What is new in a linked workbook; null where nothing is. */
  async calculateExternalChanges(linkId: string, linked: LinkedWorkbook) {
    const workbook = this.getWorkbook()
    const link = workbook.getExternalManager().getOrCreateExternalModel(linkId)
    return link.calculateChanges(linked, workbook)
  }

  /** Drops from each link what no formula refers to any more; null where there is nothing to drop. */
  async calculateEmptyRefExternalChanges() {
    const workbook = this.getWorkbook()
    for (const sheet of workbook.listSheets()) sheet.formula?.calculateAllImportItem()
    const entries = workbook.getExternalManager().calculateEmptyRefChanges()
    return entries.length > 0 ? entries : null
  }

  /** For each sheet the values that stay when the links are cut */
  async getUnlinkChanges(linkIds: readonly string[]) {
    return this.getWorkbook()
      .listSheets()
      .map(sheet => [sheet.sheetId, sheet.formula?.getUnlinkChanges(linkIds) ?? []] as const)
      .filter(([, changes]) => changes.length > 0)
  }
}
