import type { Matrix } from '#office/drawing/math/matrix.ts'
import type { Point } from '#office/drawing/math/point.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import type { NodeType } from '#office/model/schema/node-type.ts'
import type { EditorView } from '../../core/view/editor-view.ts'

/** The type of a node that text is edited in. */
interface EditorType extends NodeType {
  /** its coordinates don't go through `transformClientCoords` */
  readonly coordsFixed?: boolean
  getEditableAreaDOM?(element: Element): Element | null
}

/** Text boxes may be turned and mirrored. */
interface TextBoxCoords {
  onTransformCoordinateSystem?(coords: Point, $editor: ResolvedPos): Point | undefined
}

/**
 * From the browser's coordinates to those of the text in an editable node, `$editor`, or else to those of the view at zoom
 * 1.
 */
export function toEditorSpace(view: EditorView, coords: Point, $editor?: ResolvedPos): Point {
  const editor = $editor?.self
  const type = editor?.type as EditorType | undefined
  const converted = type?.coordsFixed
    ? coords
    : view.dispatchEvent('transformClientCoords', coords, $editor)
  if (!$editor || !editor || !type) return converted

  if (type.is('Note')) {
    const area = editor.dom && type.getEditableAreaDOM?.(editor.dom)
    const { left, top } = area?.getBoundingClientRect() ?? { left: 0, top: 0 }
    return { x: converted.x - left, y: converted.y - top }
  }
  if (type.is('AbstractTextBlock')) {
    return editor.getState<Matrix>('reverse_matrix')?.apply(converted) ?? converted
  }
  if (!type.is('TextBox')) return converted
  const textBox = view.getPlugin('text_box') as TextBoxCoords | undefined
  return textBox?.onTransformCoordinateSystem?.(converted, $editor) ?? converted
}
