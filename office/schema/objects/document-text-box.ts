import { DrawingGeometryInfo } from '#office/drawing/geometry/drawing-geometry-info.ts'
import type { RectData } from '#office/drawing/geometry/rect-data.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { DrawnParts } from '#office/model/rendering/drawn-parts.ts'
import { contentHole, type RenderSpec } from '#office/model/rendering/render-spec.ts'
import { keepTextRect } from '#office/model/schema/editable-type.ts'
import { NonEditableType } from '#office/model/schema/non-editable-type.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'
import type { StateMap } from '#office/model/state/state-map.ts'
import { TextBox } from '../containers/text-box.ts'
import { drawingState, textBoxState } from '../node-state.ts'

/** px */
interface Insets {
  readonly lIns: number
  readonly tIns: number
  readonly rIns: number
  readonly bIns: number
}

/** Of a box in a document */
export const openBoxAttrs = {
  /** What reaches out of the box is seen, such as an arrow that begins in a table. */
  isOpen: AttrSpec.createOptional({ empty_value: false, normalizer: 'boolean' }),
} satisfies AttrMap

/** Cuts nothing off. Without any such style, drawings in the text could lie behind those around the box. */
const uncut = 'inset(-100vw)'

const areaParts = new DrawnParts('content', 'indicators')

export class DocumentTextBox extends TextBox(NonEditableType) {
  static override getSelfPropertyName(): string {
    return 'DocumentTextBox'
  }

  override get attrs(): AttrMap {
    return { ...super.attrs, ...openBoxAttrs }
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    map.register(map.FROM_PARENT, this.name, 'set_size', 'Shape', takeSize)
    map.register(map.SELF_START, this.name, 'set_text_rect_info', null, setTextRectInfo)
  }

  override getIndicatorWrapperDOM(dom: Element): Element {
    const wrapper = areaParts.find(dom.firstElementChild, 'indicators')
    if (!wrapper) throw new Error('Indicator wrapper is missing.')
    return wrapper
  }

  override toRenderDOM(node: Node, options: RenderOptions): RenderSpec {
    const { width = 0, height = 0, textRect } = textBoxState(node)
    const attrs = this.renderAttrs(null, node, options)
    const isOpen = node.attrs.isOpen === true
    const size = {
      width: `${width}px`,
      height: `${height}px`,
      // Tables have half of their outer lines beyond their edges.
      'clip-path': isOpen ? uncut : 'inset(-1px)',
    }
    const area = {
      left: `${textRect?.l ?? 0}px`,
      top: `${textRect?.t ?? 0}px`,
      width: `${Math.max(textRect?.w ?? 0, 0)}px`,
      height: `${Math.max(textRect?.h ?? 0, 0)}px`,
      // Letters reach a little over lines that are close, and frames of paragraphs stand beside their text.
      'clip-path': isOpen ? uncut : 'inset(-2px -100vw)',
    }
    const parts = areaParts.draw({
      content: [
        'div',
        { class: `${this.className}-content`, inline_style: { width: '100%' } },
        contentHole,
      ],
      indicators: [
        'div',
        {
          class: `${this.className}-indicator orli-o-pm-plugin-indicator-wrapper`,
          inline_style: { width: '100%', height: '100%' },
        },
      ],
    })
    return [
      'div',
      { ...attrs, inline_style: { ...(attrs.inline_style ?? {}), ...size } },
      ['div', { class: `${this.className}-area`, inline_style: area }, ...parts],
    ]
  }

  /** The clipboard gets it with the shape. */
  override toCopyDOM(): null {
    return null
  }
}

function takeSize(node: Node, shape: Node): void {
  const info = drawingState(shape).geometryInfo ?? DrawingGeometryInfo.getDefault('shape')
  const width = info.getRectWidth()
  node.setState('width', width)
  node.setState('height', info.getRectHeight())

  const rect = info.getTextRect()
  // Text is never mirrored, but its place is, unless the shape is turned by both flips.
  const isMirrored = info.isFlipHorizontal() !== info.isFlipVertical()
  const left = isMirrored ? width - rect.r : rect.l
  node.setState('textRect', insetRect({ ...rect, l: left }, node.attrs as unknown as Insets))
}

function insetRect({ l, t, b, w, h }: RectData, { lIns, tIns, rIns, bIns }: Insets): RectData {
  const left = l + lIns
  const width = w - lIns - rIns
  return { l: left, t: t + tIns, r: left + width, b: b - bIns, w: width, h: h - tIns - bIns }
}

function setTextRectInfo(node: Node): void {
  const { textRect, text_rect_info: before } = textBoxState(node)
  const width = Math.max(textRect?.w ?? 0, 0)
  node.setState('text_rect_info', keepTextRect(before, { left: 0, width }))
}
