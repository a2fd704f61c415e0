import { markRaw, nextTick } from 'vue'
import { consoleError } from '#kit/core/console.ts'
import { tableBehaviour } from '../table-behaviour.ts'
import type { TableColumn } from '../table-types.ts'
import { fitWidths } from './fit-widths.ts'
import { leastColumnWidth } from './least-width.ts'

/** A displayed column as the last pass over the widths found it. Widths are px. */
export interface ColumnRecord {
  readonly id: string
  /** The header's `col`. Its `data-width` is the column's width, also before that is shown. */
  readonly el: HTMLElement
  readonly headerEl: HTMLElement | undefined
  /** The definition */
  readonly data: TableColumn
  /** What the definition, else the header cell, asks for */
  getWidth(containerWidth: number): number
  getCurrentWidth(): number
  getMinWidth(): number
  /** True while the pointer is at the column's edge, where a press resizes it. */
  canResize: boolean
}

export interface BuildColsOptions {
  /** First gives each column the width that it had, or that its definition or header asks for. */
  readonly applyHeadersWidth?: boolean
  /** px, of a table that has just got this width: its columns are fitted in any case. */
  readonly containerWidth?: number
  /** Keys of columns that aren't scaled with the others */
  readonly omitColumns?: readonly string[]
  /** Fits the columns into the table even if their sum is the same as before. */
  readonly forceFit?: boolean
}

export interface ColumnWidthsMembers {
  /** px as texts, by column key; the columns of the body follow them */
  colsData: Record<string, string>
  columnRecords: ColumnRecord[]
  columnRecordsById: ReadonlyMap<string, ColumnRecord>
  /** px: all columns after the last pass */
  tableWidth: number
  buildCols(options?: BuildColsOptions): void
  /** As `buildCols` with `applyHeadersWidth`, once what has changed is drawn */
  buildColsAfterRender(options?: BuildColsOptions): Promise<void>
  /** Makes the records anew from the header and the definitions of its columns. */
  takeCols(): ColumnRecord[]
  applyColsWidth(records: readonly ColumnRecord[], containerWidth: number): void
  /** Gives a displayed column another width, in the header and in the body. */
  setColumnWidth(record: ColumnRecord, width: number): void
  /** Shows the width that its record has by now. */
  renderColumn(record: ColumnRecord): void
  renderColumns(records: readonly ColumnRecord[], options?: BuildColsOptions): void
}

/** px, of a column for which nothing else gives a width */
const fallbackWidth = 100

/** Gives every column a width and fits them all into the table. */
export const columnWidths = tableBehaviour<ColumnWidthsMembers>({
  data: () => ({
    colsData: {},
    columnRecords: [],
    columnRecordsById: new Map(),
    tableWidth: 0,
  }),
  methods: {
    async buildColsAfterRender(options) {
      await nextTick()
      this.buildCols({ applyHeadersWidth: true, ...options })
    },
    buildCols({ applyHeadersWidth = false, omitColumns = [], forceFit = false, ...options } = {}) {
      const container = this.takeContainer()
      if (!this.headerTable() || !container) return
      const containerWidth = options.containerWidth ?? container.clientWidth
      // Widths that a hidden table gets would stay when it is shown.
      if (containerWidth <= 0) return
      const records = this.takeCols()
      if (applyHeadersWidth) this.applyColsWidth(records, containerWidth)

      const total = sumOfWidths(records)
      if (forceFit || total !== this.tableWidth || options.containerWidth !== undefined) {
        const columns = records.map(record => ({
          width: record.getCurrentWidth(),
          minWidth: record.getMinWidth(),
          // Where the widths stay as they are shown, those of definitions are scaled like the others.
          isFixed: applyHeadersWidth && Boolean(pxOf(record.data.width, containerWidth)),
          isOmitted: omitColumns.includes(record.id),
        }))
        const widths = fitWidths(columns, containerWidth)
        for (const [i, record] of records.entries()) noteWidth(record, widths[i] ?? fallbackWidth)
      }
      this.renderColumns(records, { applyHeadersWidth })
      this.tableWidth = sumOfWidths(records)
      this.scrollbar()?.update()
      this.columnRecords = markRaw(records)
      this.columnRecordsById = markRaw(new Map(records.map(record => [record.id, record])))
    },
    takeCols() {
      const table = this.headerTable()
      if (!table) return []
      const cells = new Map(
        [...table.querySelectorAll<HTMLElement>('th')].map(cell => [
          cell.getAttribute('name'),
          cell,
        ]),
      )
      const columns = new Map(
        this.currentColumns.map(column => [this.keyOfColumn(column), column] as const),
      )
      const { action, actionField } = this.mergedGroupInfo
      return [...table.querySelectorAll('col')].flatMap((el): ColumnRecord[] => {
        const id = el.getAttribute('name') ?? ''
        const column = columns.get(id)
        if (!column) return []
        const headerEl = cells.get(id)
        const ownWidth = innerWidthOf(headerEl)
        const minWidth = leastColumnWidth(column, headerEl, {
          canSort: !this.isColumnDisableSort(column),
          hasGroupBox: Boolean(action) && column.field === actionField,
        })
        return [
          {
            id,
            el,
            headerEl,
            data: column,
            getWidth: containerWidth =>
              pxOf(column.width, containerWidth) ||
              pxOf(column.defaultWidth, containerWidth) ||
              ownWidth ||
              fallbackWidth,
            getCurrentWidth: () => Number(el.dataset.width) || fallbackWidth,
            getMinWidth: () => minWidth,
            canResize: false,
          },
        ]
      })
    },
    applyColsWidth(records, containerWidth) {
      for (const record of records) {
        const width = Number(this.colsData[record.id]) || record.getWidth(containerWidth)
        noteWidth(record, Math.max(width, record.getMinWidth()))
      }
    },
    renderColumns(records, { applyHeadersWidth = false } = {}) {
      if (!applyHeadersWidth && Object.keys(this.colsData).length === 0) {
        consoleError(
          'should apply headers width before render it. or you will get wrong width on col',
          this,
        )
      }
      for (const record of records) this.renderColumn(record)
    },
    setColumnWidth(record, width) {
      noteWidth(record, width)
      this.renderColumn(record)
    },
    renderColumn({ id, el, getCurrentWidth }) {
      const width = String(getCurrentWidth())
      el.setAttribute('width', width)
      this.colsData[id] = width
    },
  },
})

/** For a pass over all columns, which shows their widths at its end */
function noteWidth({ el }: ColumnRecord, width: number): void {
  el.dataset.width = String(width)
}

function sumOfWidths(records: readonly ColumnRecord[]): number {
  return records.reduce((sum, record) => sum + record.getCurrentWidth(), 0)
}

/** NaN or 0 for a value that says nothing */
function pxOf(width: unknown, containerWidth: number): number {
  const percentage = typeof width === 'string' && /^(\d+)%$/.exec(width)?.[1]
  if (percentage) return Math.floor((Number(percentage) * containerWidth) / 100)
  return Number(width)
}

function innerWidthOf(cell: HTMLElement | undefined): number {
  return cell?.clientWidth ?? 0
}
