/*
 * Makes table nodes from HTML or from given content, keeps their state up to date and draws them.
 * Content that is parsed or filled in goes through `completeTable` before the node exists, so that
 * attributes and rows are completed together. An update opens a frame in the global state, scans
 * the cells into a grid there and closes the frame at the end; in between, rows and cells find
 * their records by the indexes counted in it. Column widths come from `columnsOf` for the state,
 * the scan and the drawing alike.
 */
import { isEqual } from 'es-toolkit'
import { randomId } from '#common/random-id.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap, AttrValues } from '#office/model/attrs/attr-values.ts'
import { uniqueDomId } from '#office/model/dom/unique-id.ts'
import { Fragment } from '#office/model/nodes/fragment.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { DrawnParts } from '#office/model/rendering/drawn-parts.ts'
import { contentHole, type RenderSpec } from '#office/model/rendering/render-spec.ts'
import { ContainerBlockType } from '#office/model/schema/block-types.ts'
import type { TextRectInfo } from '#office/model/schema/editable-type.ts'
import type {
  CreatedContent,
  CreatedMarks,
  NodeClass,
  NodeMatcher,
} from '#office/model/schema/node-type.ts'
import type { ParseContext } from '#office/model/schema/parse-context.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'
import type { StateMap } from '#office/model/state/state-map.ts'
import { type TableColumn, TableNode } from '#office/model/tables/table-node.ts'
import { toFiniteNumber } from '#office/model/values/numbers.ts'
import { type TableState, tableState } from '../node-state.ts'
import { columnsOf } from './columns.ts'
import { columnsOfRow, completeTable, type TableParts } from './complete-table.ts'
import { parseHtmlColumns } from './html-columns.ts'
import { htmlLength } from './html-lengths.ts'
import { scanTable } from './scan.ts'

/** Only for the making of a table from an element, px. */
const parsedLength = AttrSpec.createOptional({ normalizer: 'number' })

export const tableAttrs = {
  /** Names the table's element. */
  orlitable: new AttrSpec({ default: () => randomId(), copyable: 0 }),
  colgroup: new AttrSpec({
    array: new AttrSpec({ deep: { width: AttrSpec.createOptional({ normalizer: 'number' }) } }),
  }),
  parsed_width: parsedLength,
  parsed_height: parsedLength,
} satisfies AttrMap

/** Base of all tables: how they are made, read and brought up to date. */
export class TableType extends ContainerBlockType {
  static override getSelfPropertyName(): string {
    return 'TableType'
  }

  get isTable(): boolean {
    return true
  }

  get selectionExtendable(): boolean {
    return true
  }

  override get unbreakable(): boolean {
    return true
  }

  override get Node(): NodeClass {
    return TableNode
  }

  /**
   * The frame has to be open before the row index and the grid are stored, as both belong to the
   * table being updated. The scan runs at the start because rows and cells take their records from
   * its grid when their own update begins.
   */
  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    const { name } = this
    // A table inside a cell has a frame of its own, so that the outer one's indexes survive it.
    map.register(map.UPDATE_START, name, 'init_table_info', null, (table, state) =>
      state.setTableNode(table),
    )
    // Raised before each row, so the first one finds 0.
    map.register(map.UPDATE_START, name, 'init_table_row_index', null, (_table, state) =>
      state.setTableRowIndex(-1),
    )
    map.register(map.BEFORE_CHILD, name, 'increase_table_row_index', null, (_table, _row, state) =>
      state.setTableRowIndex(state.getTableRowIndex()! + 1),
    )
    map.register(map.UPDATE_START, name, 'scan_table', null, scanTable)
    // Called without a table, this ends the frame that `init_table_info` opened. It must wait for
    // `UPDATE_END`, since the rows and cells still read the frame until then.
    map.register(map.UPDATE_END, name, 'clear_table_info', null, (_table, state) =>
      state.setTableNode(),
    )
    map.register(map.SELF_START, name, 'set_col_info', null, setColumnInfo)
    // The text's place depends on the columns.
    map.reorder(map.SELF_START, name, 'set_text_rect_info')
  }

  override get matchDOMTag(): Readonly<Record<string, NodeMatcher>> {
    return { table: (dom, context) => this.parseDOM(dom, context) }
  }

  matchColgroup(table: Element): TableColumn[] {
    return parseHtmlColumns(table)
  }

  /**
   * An id in the markup is kept, and a new one is made only if neither attribute has any. With
   * `||`, an empty attribute counts as missing. The two parsed lengths travel with the attributes
   * to `completeTable`.
   */
  override parseAttrsFromDom(attrs: AttrValues, dom: Element, context: ParseContext): AttrValues {
    return {
      ...super.parseAttrsFromDom(attrs, dom, context),
      orlitable:
        dom.getAttribute('orlitable') ||
        dom.getAttribute('data-orli-table') ||
        uniqueDomId(dom.ownerDocument, 'orlitable'),
      colgroup: this.matchColgroup(dom),
      parsed_width: htmlLength(dom, 'width'),
      parsed_height: htmlLength(dom, 'height'),
    }
  }

  /** A table that is made around copied rows has columns as wide as these had. */
  override createComputed(
    attrs?: AttrValues | null,
    content?: CreatedContent,
    marks?: CreatedMarks,
  ): Node {
    // Columns that are given win; an empty list counts as none. Otherwise the first row alone
    // decides: rows copied from a table with columns of 30, 20 and 10 px give these widths again.
    // Text or empty content has no row to ask, so the attributes pass on unchanged.
    const columns = attrs?.colgroup as readonly TableColumn[] | undefined
    const [row] = typeof content === 'string' ? [] : Fragment.from(content).getContent()
    if (columns?.length || !row) return super.createComputed(attrs, content, marks)
    return super.createComputed({ ...attrs, colgroup: columnsOfRow(row) }, content, marks)
  }

  override createFromDOM(
    attrs: AttrValues | null | undefined,
    content: CreatedContent,
    marks: CreatedMarks,
    context: ParseContext,
  ): Node {
    // The editor's width limits the columns: two without widths in an editor of 301 px get 150
    // each. Both attributes and content must be taken from the result, because columns and cells
    // are completed to match each other.
    const fixed = this.fixTableCreation(content, attrs, toFiniteNumber(context.editor_width))
    return super.createFromDOM(fixed.attrs, fixed.content, marks, context)
  }

  override maybeCreateFilled(
    attrs?: AttrValues | null,
    content?: CreatedContent,
    marks?: CreatedMarks,
  ): Node | undefined {
    // No editor is known here, so the columns have no limit to go by. A table made from nothing
    // gets one column of 24 px and one row with an empty cell.
    const fixed = this.fixTableCreation(content, attrs)
    return super.maybeCreateFilled(fixed.attrs, fixed.content, marks)
  }

  /** `maxWidth` in px */
  fixTableCreation(
    content: CreatedContent,
    attrs?: AttrValues | null,
    maxWidth?: number,
  ): TableParts {
    // Text can't stand for rows, so it is dropped and the table is completed as if nothing had
    // been given.
    const given = typeof content === 'string' ? Fragment.empty : Fragment.from(content)
    return completeTable(this.schema, given, attrs ?? {}, maxWidth)
  }
}

/**
 * Both arrays are replaced together or not at all, so widths and left edges in the state belong to
 * the same columns. As long as the widths are equal by value, the old arrays stay in place.
 * `satisfies` makes a misspelt field name a compile error.
 */
function setColumnInfo(table: Node): void {
  const { widths, lefts, total } = columnsOf(table)
  const before = tableState(table)
  table.setState('width', total)
  if (!isEqual(before.col_width_arr, widths)) {
    table.setState('col_width_arr' satisfies keyof TableState, widths)
    table.setState('col_left_arr' satisfies keyof TableState, lefts)
  }
}

/**
 * `renderBlockStructure` draws by these names and `getTableBodyDOM` finds the body by them, so the
 * two have to agree.
 */
const tableParts = new DrawnParts('columns', 'body', 'indicators')

/** The table of documents and presentations, from which each derives its own. */
export class BasicTableType extends TableType {
  static override getSelfPropertyName(): string {
    return 'BasicTableType'
  }

  override get attrs(): AttrMap {
    return tableAttrs
  }

  /**
   * The width is the one that `setColumnInfo` stored, which is why that step must come before
   * `set_text_rect_info`. Until a first update has run it is 0.
   */
  override getTextRectInfo(table: Node): TextRectInfo {
    return { left: super.getTextRectInfo(table).left, width: tableState(table).width ?? 0 }
  }

  /** The table's element, inside the one that places the block. */
  getTableDOM(dom: Element): Element | null {
    return dom.firstElementChild
  }

  getTableBodyDOM(dom: Element): Element | null {
    return tableParts.find(this.getTableDOM(dom), 'body')
  }

  /** The element that the cursor and the marks of the selection go into. */
  getIndicatorWrapperDOM(dom: Element): Element | null {
    return this.getTableDOM(dom)
  }

  override renderBlockStructure(table: Node, options: RenderOptions): RenderSpec {
    const isCopy = options.target === 'clipboard'
    // Worked out from the table itself and not read from its state, so the columns don't depend on
    // an update having run before.
    const { widths, total } = columnsOf(table)
    // With collapsed borders neighbours share one line, as `resolveBorders` assumes. The fixed
    // layout keeps long content from widening a column, but browsers apply it only if the table
    // has a width: columns of 30 and 20 px make 50px. A copy goes without that width.
    const attrs = {
      orlitable: table.getAttrValue('orlitable'),
      inline_style: {
        'border-collapse': 'collapse',
        'table-layout': 'fixed',
        ...(!isCopy && { width: `${total}px` }),
      },
    }
    const columns = widths.map(
      (width): RenderSpec => ['col', { inline_style: { width: `${width}px` } }],
    )
    // The extra element is for the cursor and the marks of the selection, which a copy has no use
    // for.
    const parts = tableParts.draw({
      columns: ['colgroup', ...columns],
      body: ['tbody', contentHole],
      indicators: isCopy ? null : ['div'],
    })
    return ['table', this.renderAttrs(attrs, table, options), ...parts]
  }
}
