/*
 * Paints pivot tables that have no fields yet as a corner, a top strip, a left column and a white
 * body, with labels and a boxed message where the host gives the texts. For each range, the
 * table's origin is found in the frozen and in the scrolled part, its sizes are measured once, and
 * it is then painted whole into each pane it reaches, with the clip cutting off the rest. Fills
 * come before texts, and the message comes last because its box lies over the body.
 */
import type { Point } from '#common/point.ts'
import type { Size } from '#common/size.ts'
import { toCanvasFont } from '#office/text/cells/cell-fonts.ts'
import { TextBlock, TextFragment, TextLine } from '#office/text/cells/text-block.ts'
import { measureFontMetrics } from '#office/text/measuring/font-metrics.ts'
import { measureTextMetrics } from '#office/text/measuring/text-metrics.ts'
import { CellForeDesc } from '../cell/cell-fore-desc.ts'
import { FontRecord } from '../model/style/part-records.ts'
import type { UIBridge } from '../model/workbook/ui-bridge.ts'
import type { SheetRange } from '../range/sheet-range.ts'
import type { CanvasDrawer } from './canvas-drawer.ts'
import { white } from './cell-layers.ts'
import { DEFAULT_PIVOT_PART_STYLES, PivotStylePart } from './pivot-styles.ts'
import { gridLineWidth } from './place-text.ts'
import type { RenderScene } from './render-scene.ts'
import type { PaneBounds, SheetBound } from './render-types.ts'
import type { RenderedLines } from './rendered-lines.ts'

interface EmptyPivotLabels {
  readonly row: CellForeDesc
  readonly col: CellForeDesc
  readonly value: CellForeDesc
  readonly message: CellForeDesc
}

/** A table without fields, as it is painted from its corner on. */
interface EmptyTable {
  /** The cell in its corner. */
  readonly corner: Size
  /** All below and beside the corner. */
  readonly body: Size
  /**
   * px from the top of the body, not from that of the corner
   */
  readonly messageTop: number
  readonly message: Size
}

/** px */
const labelLineHeight = 18

/** Tells what goes where in a pivot table that has no fields yet, where the host has texts for it. */
export function drawEmptyPivotTable(
  drawer: CanvasDrawer,
  scene: RenderScene,
  panes: PaneBounds,
  uiBridge: UIBridge | undefined,
): void {
  const { sheet, rows, cols } = scene
  const ranges = sheet.getWorkbook().getPivotTableManager().listEmptyPivotRanges(sheet.sheetId)
  if (!ranges?.length) return
  // Made once for all ranges. Without labels the tables are still painted, but as bare fills.
  const labels = uiBridge && createLabels(uiBridge)
  for (const range of ranges) {
    const [top, left, bottom, right] = range.toArray()
    const vertical = findExtent(rows, top, bottom)
    const horizontal = findExtent(cols, left, right)
    // No line of the range is rendered in one of the directions, so there is nothing to paint.
    if (!vertical || !horizontal) continue
    const table = measureTable(scene, range)
    // A table that crosses both freeze edges is painted four times, once for each pane, as its
    // frozen and scrolled parts have different origins.
    for (const y of vertical) {
      for (const x of horizontal) {
        const pane = panes[findPane(y.isFixed, x.isFixed)]
        drawPivotTable(drawer, table, { x: x.origin, y: y.origin }, pane, labels)
      }
    }
  }
}

/**
 * Where the table begins in the frozen and in the scrolled part, as far as it reaches into them. In the
 * scrolled part that may lie outside the view.
 */
function findExtent(lines: RenderedLines, first: number, last: number) {
  const firstPlace = lines.placeFrom(first)
  const lastPlace = lines.placeUpTo(last)
  // The first rendered line from the range's start on then already lies past its end.
  if (firstPlace > lastPlace) return undefined
  const startOf = (place: number): number => {
    const { cellBound } = lines.headers[place]!
    return lines.axis === 'row' ? cellBound.y : cellBound.x
  }
  const parts: { origin: number; isFixed: boolean }[] = []
  if (firstPlace < lines.fixedCount) parts.push({ origin: startOf(firstPlace), isFixed: true })
  if (lastPlace >= lines.fixedCount) {
    // Worked back from the last rendered line, as the first may be scrolled away. If that last
    // line starts at 100 and those before it in the range measure 160 together, the table begins
    // at -60. Frozen lines of the range count too, so the scrolled part is placed as if nothing
    // were frozen.
    const before = lines.sizeOfAll(first, lines.indices[lastPlace]! - 1)
    parts.push({ origin: startOf(lastPlace) - before, isFixed: false })
  }
  return parts
}

function findPane(isRowFixed: boolean, isColFixed: boolean): keyof PaneBounds {
  if (isRowFixed) return isColFixed ? 'topLeft' : 'topRight'
  return isColFixed ? 'bottomLeft' : 'bottomRight'
}

/**
 * The message begins two rows below the corner, is up to three columns wide and leaves the last
 * four rows free.
 */
function measureTable({ rows, cols }: RenderScene, range: SheetRange): EmptyTable {
  // For rows 3 to 20, the message begins below rows 4 and 5 and covers rows 6 to 16, which leaves
  // 17 to 20 free. In a short range, `top + 3` comes after `bottom - 4` and no row is left for the
  // message.
  const [top, left, bottom, right] = range.toArray()
  return {
    corner: { width: cols.sizeOf(left), height: rows.sizeOf(top) },
    body: {
      width: cols.sizeOfAll(left + 1, right),
      height: rows.sizeOfAll(top + 1, bottom),
    },
    messageTop: rows.sizeOfAll(top + 1, Math.min(top + 2, bottom)),
    message: {
      width: cols.sizeOfAll(left + 1, Math.min(left + 3, right)),
      height: rows.sizeOfAll(top + 3, bottom - 4),
    },
  }
}

function drawPivotTable(
  drawer: CanvasDrawer,
  { corner, body, messageTop, message }: EmptyTable,
  { x, y }: Point,
  pane: SheetBound,
  labels: EmptyPivotLabels | undefined,
): void {
  const bodyX = x + corner.width
  const bodyY = y + corner.height
  const left = { x, y: bodyY, width: corner.width, height: body.height }
  const top = { x: bodyX, y, width: body.width, height: corner.height }
  const rest = { x: bodyX, y: bodyY, ...body }
  // The origin may lie far outside the pane, so the clip is what keeps one pane's copy from
  // painting over the others.
  drawer.withClip(pane, () => {
    drawer.fillBound({ x, y, ...corner }, fillOf(PivotStylePart.HeaderRow))
    // Shortened at the bottom only, so that on the right it meets the body without a gap.
    drawer.fillBound(
      { ...left, height: left.height - gridLineWidth },
      fillOf(PivotStylePart.FirstColumn),
    )
    drawer.fillBound(withoutLines(top), fillOf(PivotStylePart.FirstColumnSubheading))
    drawer.fillBound(withoutLines(rest), white)
    if (!labels) return
    drawer.drawCellText(labels.row, pane, left)
    drawer.drawCellText(labels.col, pane, top)
    drawer.drawCellText(labels.value, pane, rest)
    // The table has too few rows for a message. This must end before the shadow is painted, or an
    // empty box would leave one.
    if (message.height <= 0) return
    const box = { x: bodyX, y: bodyY + messageTop, ...message }
    drawer.fillWithShadow(box, white)
    // The second clip cuts a message that is larger than its box, such as in narrow columns.
    drawer.withClip(box, () => drawer.drawCellText(labels.message, pane, box))
  })
}

/** The last pixels of a cell are its lines. */
function withoutLines({ x, y, width, height }: SheetBound): SheetBound {
  return { x, y, width: width - gridLineWidth, height: height - gridLineWidth }
}

function fillOf(part: PivotStylePart): string {
  // The styles hold colours without the number sign. A part without a fill is painted white.
  const color = DEFAULT_PIVOT_PART_STYLES[part]?.fill?.bg
  return color ? `#${color}` : white
}

/** All texts, or none. */
function createLabels(uiBridge: UIBridge): EmptyPivotLabels | undefined {
  const read = (key: string): string => uiBridge.getString('pivot_table', key)
  const [row, col, value] = ['axis_row', 'axis_col', 'axis_data'].map(read)
  // Each piece between the break marks becomes a line of its own. The check below asks only for
  // the first piece, so later ones may be empty.
  const message = read('empty_pivot_table_message').split('<br/>')
  if (!row || !col || !value || !message[0]) return undefined
  const messageDesc = createLabel(message)
  // Replaces the top alignment that `createLabel` gives to every label.
  messageDesc.valign = 'middle'
  messageDesc.halign = 'center'
  return {
    row: createLabel([row]),
    col: createLabel([col], 'FFFFFF'),
    value: createLabel([value]),
    message: messageDesc,
  }
}

function createLabel(texts: readonly string[], color: string | null = null): CellForeDesc {
  const font = new FontRecord().assign({ name: 'Arial', size: 9, color })
  // The same font serves for measuring and for the fragment, so the stored widths match what is
  // painted.
  const style = { font: toCanvasFont(font) }
  const block = new TextBlock()
  for (const text of texts) {
    const lineBoxAscent = measureFontMetrics(style).lineBoundingBoxAscent
    const line = new TextLine({ height: labelLineHeight, lineBoxAscent })
    line.addTextFragment(new TextFragment(text, measureTextMetrics(text, style).width, font))
    block.addTextLine(line)
  }
  const desc = new CellForeDesc(block)
  desc.valign = 'top'
  return desc
}
