import { isEqual } from 'es-toolkit'
import { parseCssLength } from '#common/css-units.ts'
import type { Size } from '#common/size.ts'
import type { DrawingGeometryInfo } from '#office/drawing/geometry/drawing-geometry-info.ts'
import type { RectData } from '#office/drawing/geometry/rect-data.ts'
import type { Matrix } from '#office/drawing/math/matrix.ts'
import type { Point } from '#office/drawing/math/point.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import type { NodeType } from '#office/model/schema/node-type.ts'
import type { MultiSelection } from '#office/model/selection/multi-selection.ts'
import { type PageSides, textBoxState } from '#office/schema/node-state.ts'
import { EditorPlugin } from '../core/plugin-host/editor-plugin.ts'
import type { PluginName } from '../core/plugin-host/view-plugins.ts'
import { PmElement } from '../core/pm-element/pm-element.ts'
import type { Inset } from './inset.ts'

declare module '../core/plugin-host/view-plugins.ts' {
  interface ViewPlugins {
    readonly text_box: TextBoxPlugin
  }
}

declare module '../core/view/view-events.ts' {
  interface ViewListeners {
    /** raised by the editor's input */
    doubleClick: (...args: never[]) => unknown
  }
}

/** Places the text in drawings and says whether it takes the pointer. */
export abstract class TextBoxPlugin extends EditorPlugin {
  static override readonly pluginName: string = 'text_box'
  static override readonly pluginDependency: readonly PluginName[] = ['draw']

  readonly draw = this.pm.getPlugin('draw')!
  /** the one that is edited */
  currentTextBoxDom: Element | undefined
  /** whether it will take the pointer afterwards */
  currentTextBoxPointer = true

  /** px between the element and its text */
  abstract getTextBoxInset(element: Element): Inset | undefined
  abstract findTextBoxPointerTarget(element: Element): Element | null | undefined

  onCurrentTextBoxChange(node?: Node): void {
    const element = node && this.draw.getDrawnDom(node)
    if (element === this.currentTextBoxDom) return
    if (this.currentTextBoxDom) {
      this.updateTextBoxPointerEvents(this.currentTextBoxDom, this.currentTextBoxPointer)
    }
    this.currentTextBoxDom = element
    this.currentTextBoxPointer = node && element ? this.computeTextBoxPointerEvents(node) : true
    if (element) this.updateTextBoxPointerEvents(element, true)
  }

  onTextBoxDrawChange(node: Node): void {
    const element = this.draw.getDrawnDom(node)
    if (!element) return
    const takesPointer = this.computeTextBoxPointerEvents(node)
    if (element === this.currentTextBoxDom) this.currentTextBoxPointer = takesPointer
    else this.updateTextBoxPointerEvents(element, takesPointer)
  }

  /** An empty text must not keep the pointer from the drawing. */
  computeTextBoxPointerEvents(node: Node): boolean {
    const emptyParagraph = 4
    return node.nodeSize > emptyParagraph || isListItem(node.firstChild)
  }

  updateTextBoxPointerEvents(element: Element, on: boolean): void {
    const target = this.findTextBoxPointerTarget(element) as HTMLElement | null | undefined
    if (target) target.style.pointerEvents = on ? 'auto' : 'none'
  }
}

/** Its number is something to point at, even without a text. */
function isListItem(node: Node | null | undefined): boolean {
  const type = node?.type as { isValidListBlock?(node: Node): boolean } | undefined
  return Boolean(node?.is('ListBlock') && type?.isValidListBlock?.(node))
}

// Components that editors bring along as plugins. The engine does without them.
interface Status {
  readonly basicSelection?: MultiSelection
}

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
    const offset = { ctr: rest / 2, b: rest }[node.getAttrValue<string>('anchor') ?? ''] ?? 0
    const { style } = findPart(node.type, element, 'content')
    style.left = '0'
    style.top = `${offset}px`
  }

  findTextBoxPointerTarget(element: Element): Element | null {
    return element.firstElementChild
  }

  // Measures, from the styles that the engine itself set

  getTextBoxInset(element: Element): Inset {
    const { area, content } = this.#findParts(element)
    const l = readPx(area.left)
    const t = readPx(area.top) + readPx(content.top)
    const { width, height } = (element as HTMLElement).style
    return {
      l,
      t,
      r: readPx(width) - l - readPx(area.width),
      b: readPx(height) - t - readPx(content.height),
    }
  }

  getTextBoxSize(element: Element): Size {
    const { area, content } = this.#findParts(element)
    return { width: readPx(area.width), height: readPx(content.height) }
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
    const center = info.getRectCenter()
    return info
      .computeViewMatrix({ flipMode: 'vertical', originateCenter: true })
      .translate(l - center.x, t - center.y)
      .inverse()
  }

  // Editing

  onStatusChange({ basicSelection }: Status): void {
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
    if (isInTextBox && this.shapeSelector) {
      for (const shape of dom.querySelectorAll(this.shapeSelector)) shape.remove()
    }
    return dom
  }
}

function findPart(type: NodeType, element: Element, part: 'area' | 'content'): HTMLElement {
  return type.queryDom(element, `.${textBoxClass}-${part}`, true) as HTMLElement
}

/** px; 0 when there is none */
function readPx(length: string): number {
  return parseCssLength(length, 'px') || 0
}

/** Text on slides is placed by its own types; only tables are moved by their borders. */
export class PresentationTextBoxPlugin extends TextBoxPlugin {
  override bindEvents(): void {
    this.bindEvent(this.draw, 'change', this.onTableBlockDrawChange, this, {
      checker: 'TableBlock',
    })
  }

  onTableBlockDrawChange(node: Node): void {
    const element = this.draw.getDrawnDom(node)
    const inset = element && this.getTextBoxInset(element)
    const content = element?.querySelector<HTMLElement>('.orli-o-slide-table-block-content')
    if (!inset || !content) return
    content.style.left = `${inset.l}px`
    content.style.top = `${inset.t}px`
  }

  getTextBoxInset(element: Element): Inset | undefined {
    const type = new PmElement(element).getNodeType()
    if (type?.is('SimpleTextBlock')) return this.getSimpleTextBoxInset(element)
    return type?.is('TableBlock') ? this.getTableBoxInset(element) : undefined
  }

  getSimpleTextBoxInset(element: Element): Inset | undefined {
    const padding = new PmElement(element).getNode()?.getState<PageSides>('padding')
    return padding && { l: padding.left, t: padding.top, r: padding.right, b: padding.bottom }
  }

  getTableBoxInset(element: Element): Inset | undefined {
    const first = new PmElement(element).firstChild()
    const table = first && new PmElement(first)
    if (!table?.getNodeType()?.is('Table')) return undefined
    return {
      l: -table.getLeftPaddingWidth(),
      t: -table.getTopPaddingHeight(),
      r: -table.getRightPaddingWidth(),
      b: -table.getBottomPaddingHeight(),
    }
  }

  findTextBoxPointerTarget(): undefined {
    return undefined
  }
}
