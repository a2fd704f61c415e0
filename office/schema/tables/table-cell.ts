import { isEqual } from 'es-toolkit'
import { own } from '#common/own.ts'
import { cellPadding } from '#common/text/engine-measures.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap, AttrValues } from '#office/model/attrs/attr-values.ts'
import { normalizeColor } from '#office/model/dom/color.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { contentHole, type RenderSpec } from '#office/model/rendering/render-spec.ts'
import { EditableType, type TextRectInfo } from '#office/model/schema/editable-type.ts'
import type { NodeMatcher } from '#office/model/schema/node-type.ts'
import type { ParseContext, RunningParse } from '#office/model/schema/parse-context.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'
import type { GlobalState } from '#office/model/state/global-state.ts'
import { STATE_NONE, STATE_REDRAW } from '#office/model/state/ranks.ts'
import type { StateMap } from '#office/model/state/state-map.ts'
import { tableCellState } from '../node-state.ts'
import {
  borderAttrNames,
  borderAttrs,
  bordersOf,
  type CellBorders,
  sameBorders,
} from './cell-borders.ts'
import type { CellRecord, TableCellGrid } from './cell-grid.ts'
import { cellStyles } from './cell-styles.ts'
import { parseCellStyle, verticalAligns } from './html-cell-style.ts'
import { htmlSpan } from './html-lengths.ts'
import { innerLinesAttr } from './inner-lines.ts'

/** px; no letter is as narrow */
const leastWidth = 4
/**
 * px that lines in a narrower cell have. In its own width each letter would get a line, and hundreds of such cells would
 * make a table of many pages.
 */
const textInNarrowCell = 96

const span = new AttrSpec({
  default: 1,
  empty_value: 1,
  normalizer: value => (Number.isInteger(value) && (value as number) > 0 ? value : undefined),
})

export const cellAttrs = {
  verticalAlign: AttrSpec.createOptional({
    empty_value: 'middle',
    normalizer: verticalAligns,
  }),
  backgroundColor: AttrSpec.createOptional({
    empty_value: 'transparent',
    normalizer: normalizeColor,
  }),
  /** of that colour; 1 by default */
  backgroundOpacity: AttrSpec.createOptional({ normalizer: 'number' }),
  rowspan: span,
  colspan: span,
  ...borderAttrs,
  /** of framed paragraphs, which have no `diagonals`: both are the cell's background image */
  innerLines: innerLinesAttr,
  /** lines from corner to corner: from the upper left one down, up to the upper right one, or both */
  diagonals: AttrSpec.createOptional({ normalizer: ['down', 'up', 'both'] }),
  /** px that its content takes up at most; what is taller is cropped */
  maxHeight: AttrSpec.createOptional({ normalizer: 'number' }),
  /** px kept free where a page ends or begins within the cell; at its own edges, its paragraphs have these margins */
  marginTop: AttrSpec.createOptional({ normalizer: 'number' }),
  marginBottom: AttrSpec.createOptional({ normalizer: 'number' }),
  /** for apps, which get it back as it was; nothing here reads it */
  codeBlock: AttrSpec.optional,
} satisfies AttrMap

const colorAttrNames = [...borderAttrNames.map(({ color }) => color), 'backgroundColor']

export class TableCellType extends EditableType {
  static override getSelfPropertyName(): string {
    return 'TableCellType'
  }

  get isTableCell(): boolean {
    return true
  }

  /** For apps; of node types, nothing here reads it. */
  get hasCss(): boolean {
    return true
  }

  override get selectable(): boolean {
    return true
  }

  override get unbreakable(): boolean {
    return true
  }

  override get attrs(): AttrMap {
    return cellAttrs
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    map.register(map.UPDATE_START, this.name, 'update_table_cell_info', null, updateCellInfo)
    // The text's place depends on the cell's.
    map.reorder(map.SELF_START, this.name, 'set_text_rect_info')
  }

  override getLeftPaddingWidth(cell: Node): number {
    return cellPadding + bordersOf(cell).left.width / 2
  }

  override getRightPaddingWidth(cell: Node): number {
    return cellPadding + bordersOf(cell).right.width / 2
  }

  override getTopPaddingHeight(cell: Node): number {
    return bordersOf(cell).top.width / 2
  }

  override getBottomPaddingHeight(cell: Node): number {
    return bordersOf(cell).bottom.width / 2
  }

  override getTextRectInfo(cell: Node): TextRectInfo {
    const { left = 0, width = 0 } = tableCellState(cell)
    const leftPadding = this.getLeftPaddingWidth(cell)
    return {
      left: super.getTextRectInfo(cell).left + left + leftPadding,
      width:
        width < leastWidth
          ? textInNarrowCell
          : width - leftPadding - this.getRightPaddingWidth(cell),
    }
  }

  /** For editors: the colours that the cell sets itself. */
  getCustomizeColors(cell: Node): string[] {
    return colorAttrNames.flatMap(name => own(cell.attrs, name) ?? []) as string[]
  }

  /** The element that holds the content. */
  getContentDOM(dom: Element): Element | null {
    return dom.firstElementChild
  }

  /** The element that the cursor and the marks of the selection go into. */
  getIndicatorWrapperDOM(dom: Element): Element | null {
    return this.getContentDOM(dom)
  }

  override get matchDOMTag(): Readonly<Record<string, NodeMatcher>> {
    return { 'td,th': (dom, context) => this.parseDOM(dom, context) }
  }

  override parseAttrsFromDom(attrs: AttrValues, dom: Element, context: ParseContext): AttrValues {
    const parsed = {
      ...super.parseAttrsFromDom(attrs, dom, context),
      rowspan: htmlSpan(dom, 'rowspan'),
      colspan: htmlSpan(dom, 'colspan'),
    }
    return 'style' in dom ? { ...parsed, ...parseCellStyle((dom as HTMLElement).style) } : parsed
  }

  /** A colour around the cell fills it, too. */
  override parseAttrsFromParser(
    attrs: AttrValues,
    parser: RunningParse,
    context: ParseContext,
  ): AttrValues {
    const parsed = super.parseAttrsFromParser(attrs, parser, context)
    const backgroundColor = parsed.backgroundColor || parser.getMarkValue('background_color')
    return backgroundColor ? { ...parsed, backgroundColor } : parsed
  }

  override renderAttrsJson(attrs: AttrValues, node: Node, options: RenderOptions): AttrValues {
    const rendered = super.renderAttrsJson(attrs, node, options)
    const codeBlock = node.getAttrValue('codeBlock')
    return codeBlock ? { ...rendered, codeBlock } : rendered
  }

  override toRenderDOM(cell: Node, options: RenderOptions): RenderSpec | null {
    const { hidden = false, view_rowspan = 1, view_colspan = 1 } = tableCellState(cell)
    if (hidden && options.target === 'clipboard') return null
    const attrs = {
      rowspan: view_rowspan,
      colspan: view_colspan,
      inline_style: {
        display: hidden ? 'none' : 'table-cell',
        ...cellStyles(cell, options.target === 'clipboard'),
      },
    }
    const content = `${this.className}-content`
    const isCropped = cell.getAttrValue('maxHeight') != null
    const container = {
      class: `${content}-container`,
      // Only below: drawings may reach out of the cell at its sides.
      ...(isCropped && { inline_style: { 'clip-path': 'inset(0 -100vw)' } }),
    }
    return [
      'td',
      this.renderAttrs(attrs, cell, options),
      ['div', { class: content }, ['div', container, contentHole]],
    ]
  }
}

/** Takes over what the table's scan found out about the cell. */
function updateCellInfo(cell: Node, state: GlobalState): number {
  const grid = state.getTableUpdateInfoMap<TableCellGrid>()
  const record = grid?.getCell(state.getTableRowIndex()!, state.getTableColIndex()!)
  return record?.dirty ? takeRecord(cell, record) : STATE_NONE
}

/** Fields of the cell's state: a change of the first ones has the cell drawn anew, of the others not. */
const drawnFields = ['hidden', 'view_rowspan', 'view_colspan', 'left', 'width'] as const
const quietFields = ['row_index', 'col_index', 'display'] as const

function takeRecord(cell: Node, record: CellRecord): number {
  const before = tableCellState(cell)
  const border = record.border as CellBorders
  const hasSameBorders = sameBorders(before.border, border)
  const isSame = hasSameBorders && drawnFields.every(field => before[field] === record[field])
  for (const field of quietFields) cell.setState(field, record[field])
  if (!isEqual(before.covered_idx, record.covered_idx)) {
    cell.setState('covered_idx', record.covered_idx)
  }
  if (isSame) return STATE_NONE
  for (const field of drawnFields) cell.setState(field, record[field])
  if (!hasSameBorders) cell.setState('border', border)
  return STATE_REDRAW
}
