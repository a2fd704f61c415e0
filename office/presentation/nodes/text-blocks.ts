import { drawingSpecs } from '#office/drawing/drawing-specs.ts'
import { MatrixUtil } from '#office/drawing/math/matrix-util.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { contentHole, type RenderSpec } from '#office/model/rendering/render-spec.ts'
import { isEmptyTextBox } from '#office/model/schema/is-empty-text-box.ts'
import type { NodeClass } from '#office/model/schema/node-type.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'
import { STATE_NONE } from '#office/model/state/ranks.ts'
import type { StateMap } from '#office/model/state/state-map.ts'
import { ContentEditable } from '#office/schema/containers/content-editable.ts'
import { setRightAlignedListConfigAttrs } from '#office/schema/lists/level-attrs.ts'
import { ListContainer } from '#office/schema/lists/list-container.ts'
import { TextBlockNode } from '../floating/box-nodes.ts'
import { noArea, type TextArea, textBlockState } from '../floating/floating-state.ts'
import { takeTextArea, textArea, textCoordinates } from '../floating/text-place.ts'
import { registerUpdates } from '../state/register-updates.ts'
import { SlideTypeBase } from './slide-type-base.ts'

/** What holds the text of a shape, a placeholder or a table. */
export class AbstractTextBlockType extends ListContainer(ContentEditable(SlideTypeBase)) {
  get isAbstractTextBlock(): boolean {
    return true
  }

  override get Node(): NodeClass {
    return TextBlockNode
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    this.registerListContainer(map)
    registerUpdates(map, this, textCoordinates)
  }
}

setRightAlignedListConfigAttrs(AbstractTextBlockType)

/** px, as in the text boxes of documents (`textBoxAttrs`) */
const inset = AttrSpec.create({ default: 9 })

export const simpleTextBlockAttrs = {
  /** −1: top, 0: middle, 1: bottom */
  vertical_align: AttrSpec.createOptional({ empty_value: -1 }),
  /** between the shape's place for text and the text */
  padding: AttrSpec.createOptional({
    deep: { left: inset, top: inset, right: inset, bottom: inset },
  }),
  /** Lines end where the author ended them, and reach out of the text's place. */
  unwrapped: AttrSpec.optional,
} satisfies AttrMap

export class SimpleTextBlockType extends AbstractTextBlockType {
  get isSimpleTextBlock(): boolean {
    return true
  }

  override get attrs(): AttrMap {
    return { ...super.attrs, ...simpleTextBlockAttrs }
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    map.register(
      map.FROM_PARENT,
      this.name,
      'set_parent_text_rect',
      'isAbstractShape',
      takeTextArea,
    )
    registerUpdates(map, this, {
      SELF_START: {
        set_align: node => this.mergeTextBlockAttr(node, 'vertical_align'),
        set_padding: node => this.mergeTextBlockAttr(node, 'padding'),
      },
    })
    registerUpdates(map, this, textArea)
    // The base class has registered it, but it needs what these updates work out.
    map.reorder(map.SELF_START, this.name, 'set_editor_matrix')
  }

  /** Gives the node's new state rank, as update functions do. */
  mergeTextBlockAttr(node: Node, key: string): number {
    this.storeAttrToState(node, key)
    return STATE_NONE
  }

  // `toRenderDOM` has the text first and the indicators last; a default text may stand between them.

  getFlexContainerDOM(dom: Element): Element | null {
    return dom.firstElementChild?.firstElementChild ?? null
  }

  getEditableAreaDOM(dom: Element): Element | null {
    return this.getFlexContainerDOM(dom)?.firstElementChild ?? null
  }

  override getIndicatorWrapperDOM(dom: Element): Element | null {
    return dom.firstElementChild?.lastElementChild ?? null
  }

  override toRenderDOM(node: Node, options: RenderOptions): RenderSpec {
    const {
      parent_text_rect: shapeArea = noArea,
      text_rect: rect = noArea,
      text_block_transform_matrix: matrix,
    } = textBlockState(node)
    const inline_style = {
      // In the shape's corner: the matrix and the text's place count from there.
      ...placeOf({ ...shapeArea, left: 0, top: 0 }),
      ...(matrix && { transform: MatrixUtil.toMatrixStr(matrix) }),
      'transform-origin': '0 0',
    }
    const name = 'orli-o-slide-text-block'
    const attrs = {
      class: node.getAttrValue('unwrapped') ? `${name} ${name}-unwrapped` : name,
      inline_style,
    }
    const area = { orliedit: 'true', inline_style: { width: `${rect.width}px` } }
    return [
      'div',
      this.renderAttrs(attrs, node, options),
      [
        'div',
        { inline_style: placeOf(rect) },
        this.renderAligned(node, ['div', area, contentHole]),
        this.renderDefaultText(node),
        drawingSpecs.createIndicatorWrapper(0, 0),
      ],
    ]
  }

  renderDefaultText(_node: Node): RenderSpec | null {
    return null
  }

  /** At the top, in the middle or at the bottom of the text's place. */
  renderAligned(node: Node, content: RenderSpec): RenderSpec {
    const { text_rect: rect = noArea, vertical_align: align = -1 } = textBlockState(node)
    const side = flexSides[Math.sign(align) + 1]
    const inline_style = {
      position: 'absolute',
      width: `${rect.width}px`,
      height: `${rect.height}px`,
      display: 'flex',
      'align-items': side,
      'align-content': side,
    }
    return ['div', { inline_style }, content]
  }
}

/** For a vertical alignment of −1, 0 and 1. */
const flexSides = ['flex-start', 'center', 'flex-end']

function placeOf({ left, top, width, height }: TextArea): Record<string, string> {
  return {
    position: 'absolute',
    left: `${left}px`,
    top: `${top}px`,
    width: `${width}px`,
    height: `${height}px`,
  }
}

/** Can let the pointer through to the shape while there is no text in it. */
export class HidableTextBlockType extends SimpleTextBlockType {
  get isHidableTextBlock(): boolean {
    return true
  }

  /** Whether the pointer is to be let through: the text block has neither text nor a list item. */
  checkPointerEvents(node: Node): boolean {
    return isEmptyTextBox(node)
  }

  // For editors, which call these as the text changes. Nothing here does.

  disablePointerEvents(node: Node): void {
    this.#setPointerEvents(node, 'none')
  }

  enablePointerEvents(node: Node): void {
    this.#setPointerEvents(node, 'auto')
  }

  maybeDisablePointerEvents(node: Node): void {
    if (this.checkPointerEvents(node)) this.disablePointerEvents(node)
  }

  maybeEnablePointerEvents(node: Node): void {
    if (!this.checkPointerEvents(node)) this.enablePointerEvents(node)
  }

  setPointerEvents(node: Node): void {
    this.#setPointerEvents(node, this.checkPointerEvents(node) ? 'none' : 'auto')
  }

  #setPointerEvents({ dom }: Node, value: string): void {
    const area = dom && this.getEditableAreaDOM(dom)
    if (area) (area as HTMLElement).style.pointerEvents = value
  }
}

/** Of a text box. */
export class TextBlockType extends HidableTextBlockType {
  get isTextBlock(): boolean {
    return true
  }
}

export class ShapeTextBlockType extends HidableTextBlockType {
  get isShapeTextBlock(): boolean {
    return true
  }
}
