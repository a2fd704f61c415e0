/*
 * Turns a text that runs across cells, or cells selected one by one, into a selection of whole
 * cells in one table. Static methods filter the input first; for a text they substitute the cells
 * at its two ends and note its direction and start in the options. The constructor hands positions
 * and directions to a helper, which works out the cells, and the base class holds a node selection
 * for each. Later questions about edges, merging, deleting and copying are answered from that
 * helper, so it must match the selections held.
 */
import type { Mappable } from '../maps/mappable.ts'
import type { Node } from '../nodes/node.ts'
import { Slice } from '../nodes/slice.ts'
import type { ResolvedPos } from '../positions/resolved-pos.ts'
import type { CellIndex, TableCellVisitor, TableNode } from '../tables/table-node.ts'
import { signOf } from '../values/numbers.ts'
import { CellSelectionHelper } from './cell-selection-helper.ts'
import { findCellsAt } from './cells-at.ts'
import { copyCells } from './copy-cells.ts'
import { MultiSpecialNodeSelection } from './multi-node-selection.ts'
import type {
  MultiSelection,
  MultiSelectionJson,
  MutableSelectionOptions,
  SelectionOptions,
  SelectionSource,
} from './multi-selection.ts'
import { NodeSelection } from './node-selection.ts'
import { selectEach, selectNode } from './select-sources.ts'
import { SelectionRange } from './selection-range.ts'
import type { SingleSelection } from './single-selection.ts'
import { TextSelection } from './text-selection.ts'

/** A rectangle of the cells of one table: all those between the selections that it is made from. */
export class MultiCellSelectionBase extends MultiSpecialNodeSelection {
  /** from the anchor to the head: −1 or 1 */
  readonly dir_col: number
  /**
   * The rectangle alone doesn't tell where selecting began. With rows 0 to 2, columns 1 to 3 and
   * both directions −1, the anchor is at row 2, column 3 and the head at row 0, column 1.
   */
  readonly dir_row: number
  readonly helper_: CellSelectionHelper
  /** the place in the anchor cell's text at which selecting started */
  readonly $anchor: ResolvedPos

  constructor(selections: readonly SingleSelection[], options?: SelectionOptions | null) {
    const dirColumn = signOf(options?.dir_col)
    const dirRow = signOf(options?.dir_row)
    const positions = selections.map(({ $from }) => $from)
    // The helper has to exist before the base constructor runs, since it supplies the cells for
    // it. It can be stored on the instance only afterwards, so nothing that the base constructor
    // calls may use the getters that read `helper_`.
    const helper = new CellSelectionHelper(positions, dirRow, dirColumn)
    super(helper.getRawResolvedPosArray().map($cell => new NodeSelection($cell)))
    this.dir_col = dirColumn
    this.dir_row = dirRow
    this.helper_ = helper
    // This comes last because `anchorSelection` needs both the stored helper and the selections
    // that the base class holds.
    this.$anchor = findAnchor(this.anchorSelection, options?.anchor)
  }

  static override checkNode(node: Node): boolean {
    return node.is('TableCell')
  }

  static override checkSelectionAvailable(selection: SingleSelection): boolean {
    return selection instanceof TextSelection
      ? this.checkTextSelection(selection)
      : super.checkSelectionAvailable(selection)
  }

  /** Text from one cell into another one of the same table. */
  static checkTextSelection({ $from, $to }: TextSelection): boolean {
    const from = $from.findDepth('TableCell')
    const to = $to.findDepth('TableCell')
    // Both ends in the same cell remain an ordinary text selection. Cells are compared by the
    // position before them.
    if (Number.isNaN(from) || Number.isNaN(to) || $from.before(from) === $to.before(to))
      return false
    return $from.findPos('Table', { startDepth: from }) === $to.findPos('Table', { startDepth: to })
  }

  static checkSameTable(selections: readonly SingleSelection[]): boolean {
    const table = selections[0]?.$from.findData('Table')
    if (!table) return false
    // The depth is checked first, as a position that is less deep than the table has no ancestor
    // at that depth to compare. An empty list counts as no table.
    return selections.every(
      ({ $from }) => $from.depth >= table.depth && $from.before(table.depth) === table.pos,
    )
  }

  static override filterSelections(
    selections: readonly SingleSelection[],
    options: MutableSelectionOptions,
  ): readonly SingleSelection[] {
    // Only a text that stands alone is replaced by cells. This also writes to the caller's
    // `options`, in which the constructor expects the directions and the anchor.
    const [first] = selections
    const isText = first instanceof TextSelection && selections.length === 1
    const cells =
      isText && this.checkTextSelection(first) ? selectCells(first, options) : selections
    // Text is still there only if it didn't run between cells of one table or came along with
    // other selections. Then nothing is selected as cells.
    if (cells.some(selection => selection instanceof TextSelection)) return []

    const filtered = super.filterSelections(cells, options)
    return filtered.length > 1 && !this.checkSameTable(filtered) ? [] : filtered
  }

  static override _mapJSON(json: MultiSelectionJson, mapping: Mappable): MultiSelectionJson {
    const mapped = super._mapJSON(json, mapping)
    const anchor = json.options?.anchor
    // The anchor is a document position and has to move with the cells, or it would point to
    // another place after a change. The directions are carried over unchanged.
    if (anchor === undefined) return mapped
    return { ...mapped, options: { ...json.options, anchor: mapping.map(anchor) } }
  }

  /**
   * Between rows the cells at both ends are taken, else all that the smallest node around them has.
   */
  static override adaptTextSelection(selection: TextSelection): readonly SelectionSource[] | null {
    const depth = selection.commonDepth()
    if (depth === 0) return null
    const common = selection.$from.node(depth)
    if (common.is('Table') || common.is('TableRow')) return super.adaptTextSelection(selection)
    // `shrink` gives the position before the common node, from which the cell around it is found.
    // In a plain table with the cell at depth 3 and its paragraph at depth 4, text within the
    // paragraph leads to the position before the paragraph, and from there to the one before the
    // cell.
    return this.adaptResolvedPos(selection.$from.shrink(depth - 1))
  }

  static override adaptResolvedPos($pos: ResolvedPos): readonly SelectionSource[] | null {
    return findCellsAt($pos)
  }

  get isMultiCellSelection(): boolean {
    return true
  }

  override get insideEditor(): boolean {
    return true
  }

  override get typable(): boolean {
    return true
  }

  override get defaultOptions(): SelectionOptions {
    return { dir_col: this.dir_col, dir_row: this.dir_row, anchor: this.$anchor.pos }
  }

  get minRow(): number {
    return this.helper_.sel_rect.top
  }

  get maxRow(): number {
    return this.helper_.sel_rect.bottom
  }

  get minCol(): number {
    return this.helper_.sel_rect.left
  }

  get maxCol(): number {
    return this.helper_.sel_rect.right
  }

  get anchorIndex(): CellIndex {
    return this.helper_.anchor
  }

  get headIndex(): CellIndex {
    return this.helper_.head
  }

  get $table(): ResolvedPos {
    return this.helper_.$table
  }

  get #table(): TableNode {
    return this.helper_.table
  }

  get anchorSelection(): NodeSelection {
    return this.#selectionAt(this.anchorIndex)
  }

  get headSelection(): NodeSelection {
    return this.#selectionAt(this.headIndex)
  }

  #selectionAt({ row, col }: CellIndex): NodeSelection {
    const $cell = this.$table.extendIndex([row, col])
    // The place is turned into a position and then into an index among the held selections, so it
    // has to be one of the cells that the constructor selected.
    return this.selection(this.indexPos($cell.pos))
  }

  get canBeMerged(): boolean {
    return this.helper_.canBeMerged
  }

  get canBeUnmerged(): boolean {
    return this.helper_.canBeUnmerged
  }

  /** A table keeps at least one row. */
  get canDeleteRow(): boolean {
    // Rows that merged cells reach into count, too. If a cell of row 1 spans two rows, selecting
    // rows 0 and 1 of three affects all 3, and 3 > 3 is false.
    return this.#table.getRowSize() > this.helper_.op_idx_store_.getRectRowSize()
  }

  get canDeleteCol(): boolean {
    return this.#table.getColSize() > this.helper_.op_idx_store_.getRectColSize()
  }

  /**
   * These are the cells for which the constructor made node selections. The display variant leaves
   * out cells hidden by merged ones, and the operation variant includes them.
   */
  getRawResolvedPosArray(): readonly ResolvedPos[] {
    return this.helper_.getRawResolvedPosArray()
  }

  getDisplayResolvedPosArray(): readonly ResolvedPos[] {
    return this.helper_.getDisplayResolvedPosArray()
  }

  getOpResolvedPosArray(): readonly ResolvedPos[] {
    return this.helper_.getOpResolvedPosArray()
  }

  // The visitors are told the position before each cell. With `stopOnResult` the first result other than null or
  // undefined ends the walk.

  forEachCell<R>(visit: TableCellVisitor<R>, receiver?: unknown, stopOnResult?: boolean) {
    return this.#walk('forEachCell', visit, receiver, stopOnResult)
  }

  forEachDisplayCell<R>(visit: TableCellVisitor<R>, receiver?: unknown, stopOnResult?: boolean) {
    return this.#walk('forEachDisplayCell', visit, receiver, stopOnResult)
  }

  forEachOperateCell<R>(visit: TableCellVisitor<R>, receiver?: unknown, stopOnResult?: boolean) {
    return this.#walk('forEachOperateCell', visit, receiver, stopOnResult)
  }

  #walk<R>(
    walk: 'forEachCell' | 'forEachDisplayCell' | 'forEachOperateCell',
    visit: TableCellVisitor<R>,
    receiver?: unknown,
    stopOnResult?: boolean,
  ): R | undefined {
    // The table counts offsets from the start of its content, one past the position before the
    // table. A table at 0 thus has its first row at 1.
    const start = this.$table.pos + 1
    // Calling by name on the table keeps it as `this`. The receiver is already applied in the
    // callback, so `undefined` is passed in its place.
    return this.#table[walk](
      this.minRow,
      this.maxRow,
      this.minCol,
      this.maxCol,
      (cell, offset, row, column) => visit.call(receiver, cell, start + offset, row, column),
      undefined,
      stopOnResult,
    )
  }

  /** Text, and the cells of another table, make a selection of their own. */
  override insert(selection: SingleSelection): MultiSelection | undefined {
    const isOfTable =
      selection instanceof NodeSelection &&
      MultiCellSelectionBase.checkSameTable([this.selection(), selection])
    return isOfTable ? super.insert(selection) : selection.toMultiSelection(this.defaultOptions)
  }

  /** All text of the cell that the selection ends in. */
  override getTypableSelection(): MultiSelection | null {
    const { row, col } = this.headIndex
    // If the head is a hidden cell, this yields the merged cell that covers it, so the text comes
    // from the cell that is seen.
    const cell = this.#table.getDisplayCellData(row, col)
    if (!cell) return null
    const $cell = this.root.resolve(this.$table.pos + 1 + cell.offset)
    // The two searches go inward from both sides of the cell, for text only, so images or other
    // objects at its edges don't become the ends.
    const start = SelectionRange.findFrom($cell, 1, true)
    const end = SelectionRange.findFrom($cell.plusOne(), -1, true)
    if (!start || !end) return null
    return new TextSelection(start.$from, end.$to).toMultiSelection() ?? null
  }

  override contentToSlice(): Slice {
    // The store for operations includes hidden cells. Without them `copyCells` would take their
    // places for gaps and fill these with new empty cells.
    return Slice.from(copyCells(this.#table, this.helper_.op_idx_store_))
  }

  /** Cells are copied by `contentToSlice` alone. */
  override contentToJSON(): null {
    return null
  }
}

/** The same, with the operations that editors call. */
export class MultiCellSelection extends MultiCellSelectionBase {
  getResolvedTable(): ResolvedPos {
    return this.$table
  }

  getCellSelectionHelper(): CellSelectionHelper {
    return this.helper_
  }

  getDisplayCellsRange(): { row: [number, number]; col: [number, number] } {
    // Both ends are inclusive. Hidden cells don't count, so with a merged cell in row 1 that
    // reaches into row 2 the rows can be [0, 1] although operations affect row 2 as well.
    const { top, bottom, left, right } = this.helper_.display_idx_store_.getRect()
    return { row: [top, bottom], col: [left, right] }
  }
}

/**
 * Keeps the anchor inside the anchor cell, whose range includes `from` but not `to`. A missing
 * anchor, or one outside, is replaced by the first place for text found from the cell's start.
 */
function findAnchor({ from, to, $from }: NodeSelection, anchor?: number): ResolvedPos {
  if (anchor === undefined || anchor < from || anchor >= to) {
    return SelectionRange.findNear($from, 1, true).$from
  }
  const $anchor = $from.root.resolve(anchor)
  if (TextSelection.checkAvailable($anchor)) return $anchor
  // The nearest place forward may already be in the next cell. In a cell from 10 to 20 with one
  // paragraph, 19 lies behind the paragraph; the next cell's text starts at 22, so the search
  // turns back and gives 18.
  const $next = SelectionRange.findNear($anchor, 1, true).$from
  const isInCell = from <= $next.pos && $next.pos < to
  return isInCell ? $next : SelectionRange.findNear($anchor, -1, true).$from
}

/** Selects the cells around the two ends of a text. Its start and direction are written to the options. */
function selectCells(
  { $anchor, $head, anchor }: TextSelection,
  options: MutableSelectionOptions,
): SingleSelection[] {
  const $anchorCell = $anchor.shrink('TableCell')
  const $headCell = $head.shrink('TableCell')
  // `index()` is the column within the row and `index(-1)` the row within the table. Going from
  // row 2, column 3 to row 0, column 1 gives −1 for both, and an equal row or column counts as 1.
  options.dir_col = $headCell.index() >= $anchorCell.index() ? 1 : -1
  options.dir_row = $headCell.index(-1) >= $anchorCell.index(-1) ? 1 : -1
  options.anchor = anchor
  // Two corners are enough here, as the constructor's helper adds the cells between them.
  return selectEach([$anchorCell, $headCell], selectNode)
}
