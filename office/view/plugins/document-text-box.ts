/*
 * Keeps the text of shapes in place and turns points into its coordinates. After a text box
 * changes, its content is shifted to suit the anchor, and the insets and sizes are later read back
 * from those same inline styles, so they hold only once the box has been drawn. Points go through
 * an inverse matrix, which is kept per geometry info. The remaining handlers follow the selection,
 * double clicks and pasted DOM.
 */
import { isEqual } from 'es-toolkit'
import { pxOf } from '#common/css-units.ts'
import type { Size } from '#common/size.ts'
import type { DrawingGeometryInfo } from '#office/drawing/geometry/drawing-geometry-info.ts'
import type { RectData } from '#office/drawing/geometry/rect-data.ts'
import type { Matrix } from '#office/drawing/math/matrix.ts'
import type { Point } from '#office/drawing/math/point.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import type { NodeType } from '#office/model/schema/node-type.ts'
import type { MultiSelection } from '#office/model/selection/multi-selection.ts'
import { textBoxState } from '#office/schema/node-state.ts'
import type { PluginName } from '../core/plugin-host/view-plugins.ts'
import { PmElement } from '../core/pm-element/pm-element.ts'
import type { Inset } from './inset.ts'
import { TextBoxPlugin } from './text-box.ts'

/**
 * Merged into the view's own listener map, so that `bindEvent` below accepts this event name.
 */
declare module '../core/view/view-events.ts' {
  interface ViewListeners {
    /** raised by the editor's input */
    doubleClick: (...args: never[]) => unknown
  }
}

interface Status {
  readonly basicSelection?: MultiSelection
}

/** Editors bring it along. The engine does without it. */
interface DrawingOperator {
  selectBeforeText(drawing: Node): void
}

interface KnownMatrix {
  readonly textRect: Partial<RectData>
  readonly matrix: Matrix
}

const textBoxClass = 'orli-o-doc-pm-text-box'
const emptyRect: Partial<RectData> = {}

/**
 * The text box's element is as large as the shape. In it an area shows what fits into the shape's text
 * rectangle, and in that the content stands where the anchor wants it.
 */
export class DocumentTextBoxPlugin extends TextBoxPlugin {
  static override readonly pluginDependency: readonly PluginName[] = ['draw', 'shape']

  /** what matches the elements of shapes, which can't stand in a text box */
  readonly shapeSelector = Object.keys(this.pm.schema.nodes.shape?.matchDOMTag ?? {}).join(',')
  /**
   * Holds one matrix per info, the one for the text rectangle asked for last. The weak keys let an
   * entry go together with its info.
   */
  readonly #inverseMatrices = new WeakMap<DrawingGeometryInfo, KnownMatrix>()

  override bindEvents(): void {
    this.bindEvent(this.pm, 'statusChange', this.onStatusChange, this)
    this.bindEvent(this.draw, 'change', this.onTextBoxChange, this, { checker: 'TextBox' })
    if (this.pm.getPlugin('input:editor') && this.pm.getPlugin('operator')) {
      this.bindEvent(this.pm, 'doubleClick', this.onDrawingDoubleClick, this)
    }
    if (this.pm.getPlugin('input_data_transfer')) {
      this.bindEvent(this.pm, 'transformPastedDOM', this.onInputDataTransferDom, this)
    }
  }

  /**
   * Anchoring comes second: it measures the content's height as it stands in the DOM, so whatever
   * changes that height has to run before it.
   */
  onTextBoxChange(node: Node): void {
    this.onTextBoxDrawChange(node)
    this.onTextBoxAnchor(node)
  }

  /** Text that is too high sticks out at the anchor's far side, on both for the middle. */
  onTextBoxAnchor(node: Node): void {
    const element = this.draw.getDrawnDom(node)
    if (!element) return
    const room = Math.max(0, textBoxState(node).textRect?.h ?? 0)
    const rest = room - new PmElement(element).getContentHeight()
    const anchor = node.getAttrValue<string>('anchor')
    // With room for 100px and content of 60px, `rest` is 40: the top becomes 40px for 'b', 20px
    // for 'ctr' and 0 for anything else. Content of 140px gives -40px and -20px. The negative
    // values are kept on purpose, as they make the text stick out.
    const offset = anchor === 'b' ? rest : anchor === 'ctr' ? rest / 2 : 0
    const { style } = findPart(node.type, element, 'content')
    style.left = '0'
    // Written even when it is 0, so that no offset from an earlier anchor or height stays.
    // `getTextBoxInset` reads this value back.
    style.top = `${offset}px`
  }

  findTextBoxPointerTarget(element: Element): Element | null {
    return element.firstElementChild
  }

  // Measures, from the styles that the engine itself set

  getTextBoxInset(element: Element): Inset {
    // Across, the area sets the bounds; down, the content does, because the anchor moves it inside
    // the area. For a box 60px high with the area at 5px and content 30px high at 20px, `t` is 25
    // and `b` is 60 - 25 - 30 = 5. Content that is too high makes insets negative.
    const { area, content } = this.#findParts(element)
    const l = pxOf(area.left)
    const t = pxOf(area.top) + pxOf(content.top)
    const { width, height } = (element as HTMLElement).style
    return {
      l,
      t,
      r: pxOf(width) - l - pxOf(area.width),
      b: pxOf(height) - t - pxOf(content.height),
    }
  }

  getTextBoxSize(element: Element): Size {
    const { area, content } = this.#findParts(element)
    return { width: pxOf(area.width), height: pxOf(content.height) }
  }

  #findParts(element: Element) {
    const type = this.pm.schema.nodeType('text_box')
    return {
      area: findPart(type, element, 'area').style,
      content: findPart(type, element, 'content').style,
    }
  }

  // Coordinates

  /** Turns a point into the text's own space; nothing where there is no drawing around the text. */
  onTransformCoordinateSystem(coords: Point, $editor: ResolvedPos): Point | undefined {
    // The position has to be that of a text box directly inside a drawing. Any other nesting, a
    // drawing without an id or one without geometry gives undefined.
    const textBox = $editor.self
    const drawing = $editor.parent
    if (!textBox?.is('TextBox') || !drawing?.is('Drawing')) return undefined
    const id = drawing.getAttrValue<string>('id')
    const info = id ? this.pm.getPlugin('geometry')?.getGeometryInfo(id) : undefined
    const textRect = textBoxState(textBox).textRect ?? emptyRect
    return info && this.getTextBoxInverseMatrix(info, textRect).apply(coords)
  }

  getTextBoxInverseMatrix(info: DrawingGeometryInfo, textRect: Partial<RectData>): Matrix {
    const known = this.#inverseMatrices.get(info)
    // Rectangles are compared by value, so a new but equal object still finds the matrix. A
    // different rectangle replaces the entry.
    if (known && isEqual(known.textRect, textRect)) return known.matrix
    const matrix = this.computeTextBoxInverseMatrix(info, textRect)
    this.#inverseMatrices.set(info, { textRect, matrix })
    return matrix
  }

  /** From the space around the shape's centre to that of the text rectangle. */
  computeTextBoxInverseMatrix(
    info: DrawingGeometryInfo,
    { l = 0, t = 0 }: Partial<RectData>,
  ): Matrix {
    // The matrix works from the shape's centre, but `l` and `t` count from the rectangle's origin.
    // With `l` 10 and the centre at 50, the text's left edge lies at -40. The flip mode has to
    // match the one in `drawTextLocation`, or points would miss the text as it is drawn.
    const center = info.getRectCenter()
    return info
      .computeViewMatrix({ flipMode: 'vertical', originateCenter: true })
      .translate(l - center.x, t - center.y)
      .inverse()
  }

  // Editing

  onStatusChange({ basicSelection }: Status): void {
    // Undefined is passed on as well, when the selection leaves text boxes or there is no
    // selection.
    const editor = basicSelection?.getResolvedEditor()?.self
    this.onCurrentTextBoxChange(editor?.is('TextBox') ? editor : undefined)
  }

  onDrawingDoubleClick(): void {
    const selection = this.pm.multiSelection?.selection()
    const node = selection?.is('Node') ? selection.$from.self : undefined
    const operator = this.pm.getOperator('drawing') as DrawingOperator | undefined
    if (node?.is('Drawing')) operator?.selectBeforeText(node)
  }

  onInputDataTransferDom(dom: Element): Element {
    const isInTextBox = this.pm.multiSelection?.getResolvedEditor()?.self?.is('TextBox')
    // Without a shape type in the schema the selector is empty, and `querySelectorAll` throws on
    // an empty selector.
    if (isInTextBox && this.shapeSelector) {
      for (const shape of dom.querySelectorAll(this.shapeSelector)) shape.remove()
    }
    return dom
  }
}

/**
 * Callers use the style of the result straight away, so both parts have to exist in the element by
 * then.
 */
function findPart(type: NodeType, element: Element, part: 'area' | 'content'): HTMLElement {
  return type.queryDom(element, `.${textBoxClass}-${part}`, true) as HTMLElement
}
