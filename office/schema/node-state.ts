import type { Size } from '#common/size.ts'
import type { LineBox } from '#common/text/lines/line-box.ts'
import type { TabStop as LineTabStop } from '#common/text/lines/tab-handler.ts'
import type { DrawingGeometryInfo } from '#office/drawing/geometry/drawing-geometry-info.ts'
import type { RectData } from '#office/drawing/geometry/rect-data.ts'
import type { MarkJsonSet } from '#office/model/marks/mark-json.ts'
import type { MarkSet } from '#office/model/marks/mark-set.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { TextRectInfo } from '#office/model/schema/editable-type.ts'
import { emptyObject } from '#office/model/values/empty.ts'
import type { ListLevel } from './lists/level-attrs.ts'

// The derived state of nodes that layout and drawing read. The named update function, registered by the
// node's type, writes a value with `node.setState`; nobody else does. Records are compared by identity to
// find out what to draw again: a writer whose result equals what the state holds leaves the state alone.
// All lengths are px.

export type { TextRectInfo }

/** The state of a paragraph; empty before its first update. */
export const paragraphState = stateOf<ParagraphState>
/** The state of text and of what stands among it. */
export const inlineState = stateOf<InlineState>
/** The state of the root, the edit area, headers, footers and the page number. */
export const pageState = stateOf<PageState>
/** The state of the edit area, headers, footers and text boxes. */
export const listContainerState = stateOf<ListContainerState>
export const tableState = stateOf<TableState>
export const tableRowState = stateOf<TableRowState>
export const tableCellState = stateOf<TableCellState>
/** The state of shapes, connectors and pictures. */
export const drawingState = stateOf<DrawingState>
export const textBoxState = stateOf<TextBoxState>

export function stateOf<S extends object>(node: Node): Readonly<Partial<S>> {
  return (node.state ?? emptyObject) as Partial<S>
}

/** Of every node that can be edited: blocks, table rows, cells, inline nodes. */
export interface EditableState {
  /** where the parent's text stands; by "set_parent_text_rect_info" */
  parent_text_rect_info: TextRectInfo
  /** where the node's text stands; in paragraphs the first line has a place of its own. By "set_text_rect_info" */
  text_rect_info: TextRectInfo
}

interface ParagraphState extends EditableState {
  /** by "set_text_rect_info"; a list's marker stands in its first `markerIndent` px */
  first_text_rect_info: TextRectInfo
  /** by "merge_css_attrs" */
  css_attrs: CssAttrs
  /** by "merge_indent_attrs" */
  indent_attrs: IndentAttrs
  /** by "merge_tab_attrs" */
  tab_attrs: TabAttrs
  /** the style of the paragraph mark, which gives an empty paragraph its height; by "merge_text_marks" */
  text_marks: MarkSet
  text_marks_json: MarkJsonSet
  /** the levels of the paragraph's list; null outside lists, as the next four; by "set_list_info" */
  list_configs: ListConfigs | null
  /** the paragraph's numbers from level 0 to its own */
  list_path: readonly number[] | null
  /** the paragraph's own level */
  list_config: ListConfig | null
  /** the last of `list_path` */
  list_index: number | null
  /** the first item at level 0 */
  list_head: boolean | null
  /** the style of the marker; by "merge_list_marks" */
  list_marks: MarkSet
  list_marks_json: MarkJsonSet

  // What a style or a placeholder hands to the paragraph. Its type writes these, and sets `inherit` so
  // that the groups above are merged again.
  inherited_text_marks: MarkSet
  inherited_text_marks_json: MarkJsonSet
  inherited_css_attrs: CssAttrs
  inherited_indent_attrs: IndentAttrs
  inherited_tab_attrs: TabAttrs
  inherit: boolean
}

export interface CssAttrs {
  readonly textAlign: 'left' | 'right' | 'center' | 'justify'
  /** a multiple of single spacing; the CSS line height is `singleLineHeight` times as much */
  readonly lineHeight: number
  /** how high lines are whatever stands in them; counts instead of `lineHeight`, unless the paragraph has one of its own */
  readonly lineBox?: LineBox | null | undefined
  readonly paddingTop: number
  readonly paddingBottom: number
  /** documents only: a CSS colour */
  readonly backgroundColor?: string
}

/** From the sides of the parent's text. `indentFirst` counts from there, too, not from `indentLeft`. */
export interface IndentAttrs {
  readonly indentFirst: number
  readonly indentLeft: number
  readonly indentRight: number
}

export interface TabAttrs {
  /** in ascending order */
  readonly tabStops: readonly TabStop[]
}

/** One as paragraphs store it. */
export interface TabStop extends LineTabStop {
  readonly type?: 'left' | 'right' | 'center'
  readonly leader?: 'none' | 'dot' | 'hyphen' | 'underscore' | 'middleDot' | 'heavy'
}

/** The nine levels of a list as one container numbers them. */
export interface ListConfigs extends ReadonlyArray<ListConfig> {
  readonly list_id: string
  readonly list_type: 'ol' | 'ul'
  /** how far the list moves all its levels to the right */
  readonly list_indent: number
}

/**
 * One level, with all that the list itself leaves out. Only `dirty` and `index` change: they belong to the walk over the
 * container, which starts them anew each time.
 */
export interface ListConfig extends ListLevel {
  /** 0 to 8 */
  readonly level: number
  readonly type: 'ol' | 'ul'
  readonly marks_instance: MarkSet
  /** the lower levels whose numbers the marker shows */
  readonly depends: readonly number[]
  /** the markers of the level look different from the last update */
  dirty: boolean
  /** the next item's number, while the container is updated */
  index: number
}

interface ListContainerState {
  /** by list id; by "set_list_info" */
  list_map: Readonly<Record<string, ListConfigs>>
  /** the levels that lists of each type inherited when `list_map` was worked out; by "set_list_info" */
  inherited_levels: Readonly<Record<'ol' | 'ul', readonly ListLevel[]>>
  /** at the last update, in one record for all versions of the container; by "set_list_info" */
  last_extent: { childCount: number }
}

interface InlineState extends EditableState {
  /** the marks in effect, which `node.marks` reads too; by "merge_marks" */
  marks: MarkSet
  /** what the paragraph's style gives its text; by "inherit_text_marks" */
  inherited_text_marks: MarkSet
}

/** Of the root by "set_page_setup", elsewhere by "set_page_info". */
export interface PageState extends EditableState {
  page_size: PageSize
  page_padding: PageSides
  /** the page without its padding */
  page_content_size: PageSize
  /** the most that a header or footer may take */
  page_decorate_height: number
}

export type PageSize = Size

export interface PageSides {
  readonly top: number
  readonly bottom: number
  readonly left: number
  readonly right: number
}

/** By "set_col_info". */
export interface TableState extends EditableState {
  width: number
  col_width_arr: readonly number[]
  /** from the table's left edge */
  col_left_arr: readonly number[]
  /** at the last scan; by "scan_table" */
  row_count: number
}

/** By "update_table_row_info". */
interface TableRowState extends EditableState {
  row_index: number
  cell_count: number
  /** no row followed at the last scan */
  is_last: boolean
  /** the widest borders along each side */
  border: Readonly<Record<BorderSide, number>>
}

/** By "update_table_cell_info". */
export interface TableCellState extends EditableState {
  row_index: number
  col_index: number
  /** false where a merged cell covers the slot */
  display: boolean
  /** always the opposite of `display` */
  hidden: boolean
  /** the rows and columns that the cell covers of those that exist; 1 for a hidden cell */
  view_rowspan: number
  view_colspan: number
  /** the merged cell over a hidden one, else null */
  covered_idx: { readonly row_index: number; readonly col_index: number } | null
  /** from the table's left edge */
  left: number
  width: number
  /** as it is drawn, the neighbours' borders taken into account */
  border: Readonly<Record<BorderSide, CellBorder>>
}

export type BorderSide = 'left' | 'top' | 'right' | 'bottom'

export interface CellBorder {
  readonly width: number
  /** a CSS border style */
  readonly style: string
  /** a CSS colour */
  readonly color: string
}

interface DrawingState extends EditableState {
  /** by "set_geometry" */
  geometryInfo: DrawingGeometryInfo
}

/** By "set_size". */
interface TextBoxState extends EditableState {
  /** of the shape's box */
  width: number
  height: number
  /** the text's place in the shape's box */
  textRect: RectData
}
