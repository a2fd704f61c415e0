/*
 * Turns a loaded workbook into the data that is saved: an index, the sections shared by all
 * sheets, and one section for each sheet under its id. A sheet is produced as pieces of JSON text,
 * so a caller can pass it on row by row, while `getSnapshot` joins and parses the same pieces. The
 * state lives in the workbook and its plugins; the serializer only reads it. `getIndex` has to
 * come first, because it alone checks that the workbook is whole.
 */
import { SheetConstants } from '../../shared/constants.ts'
import { isEmptyValue } from '../../shared/empty-value.ts'
import { rangesToLabels } from '../../syntax/range-address.ts'
import type { CellModel } from '../cells/cell-model.ts'
import { hasAttributes, type RowAttributes, writeLineAttributes } from '../cells/line-attributes.ts'
import type { Sheet } from '../cells/sheet.ts'
import type { Worksheet } from '../cells/worksheet.ts'
import { isRichText } from '../style/rich-text.ts'
import type { RuleJson } from './access.ts'
import type { ExternalLinksJson } from './links-json.ts'
import type {
  CellJson,
  DefinedNamesJson,
  FeatureJson,
  HyperlinkJson,
  NoteJson,
  RangeJson,
  SheetSnapshot,
  SheetTabJson,
  SnapshotIndex,
  WorkbookSnapshot,
} from './snapshot.ts'
import type { Workbook } from './workbook.ts'
import { writeColSpans } from './write-col-spans.ts'

/** What the one who saves says of the document as a whole. */
export interface SaveMeta {
  readonly gcVer?: unknown
  readonly ver?: unknown
}

/** Writes a workbook as a snapshot, section by section. Cells come as texts, row by row. */
export class WorkbookSerializer {
  readonly #workbook: Workbook

  constructor(workbook: Workbook) {
    this.#workbook = workbook
  }

  /** The whole workbook, as `loadWorkbook` reads it. Fails while it is still loading, as much of it would be lost. */
  getSnapshot(meta?: SaveMeta): WorkbookSnapshot {
    // First, so that a workbook that is still loading throws before the work on its sheets begins.
    const index = this.getIndex(meta)
    const sheets = this.#workbook.listSheets().map(sheet => {
      const text = [...this.getWorksheetGenerator(sheet)].join('')
      return [sheet.sheetId, JSON.parse(text)]
    })
    // Some sections, such as `fileFormulas`, are passed on by reference. The clone detaches them,
    // so later edits don't reach the snapshot. It throws on functions, so each section must be
    // plain data. Sheets are spread last: an id equal to a section's name would replace that
    // section.
    return structuredClone({
      index,
      style: this.getStyle(),
      define: this.getDefine(),
      comment: this.getComment(),
      protection: this.getProtection(),
      externals: this.getExternalLinks(),
      pivotCaches: this.getPivotCaches(),
      pivotTables: this.getPivotTables(),
      ...Object.fromEntries(sheets),
    })
  }

  /** Every save begins here, so a workbook that isn't loaded yet is refused here. */
  getIndex({ gcVer, ver }: SaveMeta = {}): SnapshotIndex {
    if (!this.#workbook.isWhole) {
      throw new Error(
        'The workbook is still loading: wait for processDelayInfo() before it is saved.',
      )
    }
    const sheets: Record<string, SheetTabJson> = {}
    // Only what differs from the default is written: a visible sheet "A" without a colour becomes
    // `{ deleted: false, title: 'A' }`.
    this.#workbook.forAll(({ name, color, hidden }, id) => {
      sheets[id] = {
        deleted: false,
        title: name,
        ...(color && { tabColor: color }),
        ...(hidden && { hidden }),
      }
    })
    const maxPivotIndex = this.#workbook.getMaxPivotTableIndex()
    return {
      gcVer,
      maxIndex: this.#workbook.getMaxIndex(),
      order: this.#workbook.getOrder(),
      schemaVersion: SheetConstants.SCHEMA_VERSION,
      sheets,
      ver,
      ...(maxPivotIndex !== 0 && { maxPivotIndex }),
      ...(this.#workbook.fileFormulas && { fileFormulas: this.#workbook.fileFormulas }),
    }
  }

  /** Texts that join to the JSON of the sheet. */
  *getWorksheetGenerator(sheet: Sheet): Generator<string, void> {
    // Cuts off the closing brace so that cells and notes can follow in the same object, which the
    // last piece closes. The comma of the next piece is valid because `getWorksheet` has members
    // such as `rowCount` for each sheet.
    yield JSON.stringify(this.getWorksheet(sheet)).slice(0, -1)
    yield ',"cells":'
    // Filled while the cell generator runs. The notes must therefore be written after the last
    // row; before it the list would be incomplete.
    const notes: NoteJson[] = []
    yield* this.getCellGenerator(sheet.getDataModel(), notes)
    yield `,"notes":${JSON.stringify(notes)}}`
  }

  /** All but the cells and their notes. */
  getWorksheet(sheet: Sheet): SheetSnapshot {
    const worksheet = sheet.getDataModel()
    const { rowCount, colCount, rowInfos, colInfos, globalInfo } = worksheet
    const freeze = sheet.getFreezePlugin()
    return {
      cfs: this.getCfs(sheet),
      colCount,
      rowCount,
      rows: writeRows(rowInfos),
      // The older form of `colSpans`, which is never read beside it.
      cols: {},
      colSpans: writeColSpans(colInfos, colCount, globalInfo),
      global: worksheet.getNormalizedGlobalInfo(),
      drawing: [...this.getDrawings(sheet), ...this.getCharts(sheet)],
      filter: this.getFilter(sheet),
      fixedColumnLeft: freeze?.fixedColumnsLeft ?? 0,
      fixedRowTop: freeze?.fixedRowsTop ?? 0,
      mergeCells: this.getMergeCells(sheet),
      validation: this.getValidations(sheet),
      hyperlinks: this.getHyperlinks(sheet),
      ...(sheet.isRtl() && { rightToLeft: true }),
    }
  }

  /** Texts that join to the JSON of the cells. Adds their notes to the list. */
  *getCellGenerator(worksheet: Worksheet, notes: NoteJson[]): Generator<string, void> {
    yield '{'
    // Empty until a row has been written, so that skipped rows leave no stray comma. With cells in
    // rows 0 and 2 alone, the pieces join to `{"0":{…},"2":{…}}`.
    let comma = ''
    for (const [row, cells] of worksheet.cellCollections.entries()) {
      if (!cells) continue
      const json: Record<number, CellJson> = {}
      cells.forEach((cell, col) => {
        json[col] = writeCell(cell)
        // Notes are kept apart from the cell's JSON, with their position, as a cell that has
        // nothing but a note is written as `{}`.
        if (cell.note) notes.push({ row, col, text: cell.note })
      })
      if (!hasAttributes(json)) continue
      yield `${comma}"${row}":${JSON.stringify(json)}`
      comma = ','
    }
    yield '}'
  }

  getStyle() {
    return this.#workbook.getStyleManager().toJSON()
  }

  getDefine(): DefinedNamesJson {
    return this.#workbook.getNameManager().toJSON()
  }

  getComment() {
    return this.#workbook.getCommentStore()?.toJSON() ?? []
  }

  /**
   * The rule store belongs to the workbook's control, and so does the external manager below. Both
   * getters throw where the workbook can only be read, so `getSnapshot` needs a workbook that
   * `canChange()`.
   */
  getProtection(): readonly RuleJson[] {
    return this.#workbook.getRuleStore().toJSON()
  }

  getExternalLinks(): ExternalLinksJson | null {
    return this.#workbook.getExternalManager().toJSON()
  }

  getPivotCaches(): readonly FeatureJson[] {
    return this.#workbook.getPivotTableManager().serializeCaches()
  }

  getPivotTables(): readonly FeatureJson[] {
    return this.#workbook.getPivotTableManager().serializeTables()
  }

  /** The pictures that must be saved along, each once. */
  getFileList(): string[] {
    const images = this.#workbook
      .listSheets()
      .flatMap(sheet => sheet.getDrawingPlugin()?.getImages() ?? [])
    // Compared by path and not by id: two pictures that share a file give one entry, at the place
    // of the first.
    return [...new Set(images.map(image => image.path))]
  }

  /**
   * Without the plugin the result is an empty list, so the section is there in either case. The
   * other plugin sections do likewise.
   */
  getMergeCells(sheet: Sheet): readonly RangeJson[] {
    return sheet.getMergePlugin()?.serialize() ?? []
  }

  getCfs(sheet: Sheet): readonly FeatureJson[] {
    return sheet.getCfPlugin()?.serialize() ?? []
  }

  /** Pictures alone: charts have `getCharts`. */
  getDrawings(sheet: Sheet): FeatureJson[] {
    const images = sheet.getDrawingPlugin()?.getImages() ?? []
    return images.map(image => ({
      id: image.id,
      pos: image.getPosition(),
      type: 'img',
      // Pictures are looked for under their id where nothing else is said.
      ...(image.path !== image.id && { path: image.path }),
    }))
  }

  /**
   * Charts share the `drawing` list with pictures, and `type` tells them apart.
   */
  getCharts(sheet: Sheet): FeatureJson[] {
    const charts = sheet.getDrawingPlugin()?.getCharts() ?? []
    return charts.map(chart => ({
      id: chart.id,
      pos: chart.getPosition(),
      chartObj: chart.infoHandler.getChartObj(),
      type: 'chart',
    }))
  }

  getFilter(sheet: Sheet): FeatureJson {
    const filters = sheet.getFilterPlugin()
    const views = filters?.filterView.map(view => view.toJSON()) ?? []
    // The members of the sheet's own filter lie flat beside `filterView`. Spreading undefined adds
    // nothing, so a sheet without filter and views gives `{}`.
    return { ...filters?.filter?.toJSON(), ...(views.length > 0 && { filterView: views }) }
  }

  getValidations(sheet: Sheet): Record<string, FeatureJson> {
    const rules = sheet.getValidationPlugin()?.validationMap ?? []
    return Object.fromEntries(
      Array.from(rules, ([id, rule]) => [
        id,
        { ...rule.cloneConfig(), ranges: rangesToLabels(rule.ranges) },
      ]),
    )
  }

  getHyperlinks(sheet: Sheet): HyperlinkJson[] {
    return sheet.getHyperlinkModel().toJSON()
  }
}

function writeRows(
  infos: readonly (RowAttributes | undefined)[],
): Readonly<Record<string, RowAttributes>> {
  const rows: Record<string, RowAttributes> = {}
  // The index in the list becomes the key, so rows without attributes can be left out without
  // moving the others: if only the second row has some, the result has the single key "1".
  infos.forEach((info, row) => {
    const json = info && writeLineAttributes(info, 'h')
    if (json && hasAttributes(json)) rows[row] = json
  })
  return rows
}

/** A cell without anything is written too: that it exists may matter. */
function writeCell({ value, xfId }: CellModel): CellJson {
  // Style 0 is left out, so a reader has to take a missing `s` as 0. A cell with style 1 and the
  // text "x" becomes `{ s: 1, v: 'x' }`.
  return {
    ...(xfId > 0 && { s: xfId }),
    ...(!isEmptyValue(value) && { v: isRichText(value) ? value.toJSON() : value }),
  }
}
