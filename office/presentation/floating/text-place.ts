import { identity } from '#common/matrix.ts'
import { Matrix } from '#office/drawing/math/matrix.ts'
import { MatrixUtil } from '#office/drawing/math/matrix-util.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { keepTextRect } from '#office/model/schema/editable-type.ts'
import { emptyObject } from '#office/model/values/empty.ts'
import type { PageSides } from '#office/schema/node-state.ts'
import type { PresentationState } from '../state/presentation-state.ts'
import type { SlideUpdates } from '../state/register-updates.ts'
import {
  type FloatingState,
  floatingState,
  noArea,
  svgElementState,
  type TextArea,
  textBlockState,
} from './floating-state.ts'

// Where the text of a shape stands. Its coordinates begin in the upper left corner of the text's area.

/** px. Notes break no lines until an editor says how wide they are. */
const endlessWidth = 100_000

export function takeTextArea(node: Node, shape: Node): void {
  node.setState('parent_text_rect', svgElementState(shape).text_rect)
}

/** For the text blocks of shapes. It is registered after the update of the padding, inside which the text stands. */
export const textArea: SlideUpdates = {
  SELF_START: {
    set_text_block_transform_matrix: setReadableMatrix,
    set_text_rect: setTextRect,
    set_text_rect_info: setTextRectInfo,
  },
}

/** For all text blocks, also those of tables. It has to run last, because it reads what the others write. */
export const textCoordinates: SlideUpdates = { SELF_START: { set_editor_matrix: setEditorMatrix } }

export const noteLines: SlideUpdates = { SELF_START: { set_text_rect_info: setNoteWidth } }

/** A shape mirrored along one axis would mirror its text. */
function setReadableMatrix(node: Node, state: PresentationState): void {
  const { width = 0, height = 0 } = boxState(state).transform ?? emptyObject
  const { left, width: areaWidth } = textBlockState(node).parent_text_rect ?? noArea
  const isMirrored = width < 0 !== height < 0
  const matrix = isMirrored ? MatrixUtil.createFlip(-1, 1, left + areaWidth / 2) : identity
  node.setState('text_block_transform_matrix', matrix)
}

function setTextRect(node: Node): void {
  const { parent_text_rect: area = noArea, padding } = textBlockState(node)
  node.setState('text_rect', insetArea(area, padding!))
}

function insetArea(area: TextArea, { left, top, right, bottom }: PageSides): TextArea {
  return {
    left: area.left + left,
    top: area.top + top,
    width: Math.max(area.width - left - right, 0),
    height: Math.max(area.height - top - bottom, 0),
  }
}

function setTextRectInfo(node: Node): void {
  setLineWidth(node, textBlockState(node).text_rect?.width ?? 0)
}

function setNoteWidth(node: Node, state: PresentationState): void {
  setLineWidth(node, state.getNoteWidth() || endlessWidth)
}

function setLineWidth(node: Node, width: number): void {
  const before = textBlockState(node).text_rect_info
  node.setState('text_rect_info', keepTextRect(before, { left: 0, width }))
}

/** From the text's own coordinates to those of the slide, and back. A table begins where its box does. */
function setEditorMatrix(node: Node, state: PresentationState): void {
  const { text_block_transform_matrix: readable, text_rect: area = noArea } = textBlockState(node)
  const box = boxState(state).transform_matrix ?? identity
  const start = MatrixUtil.createTranslate(area.left, area.top)
  const matrix = new Matrix(MatrixUtil.multiply(box, readable ?? identity, start))
  node.setState('editor_matrix', matrix)
  node.setState('reverse_matrix', new Matrix(matrix.matrix).inverse())
}

function boxState(state: PresentationState): Readonly<Partial<FloatingState>> {
  const box = state.getFloatingNode()
  return box ? floatingState(box) : emptyObject
}
