import type { PathConfig } from '#office/drawing/geometry/path-config.ts'
import type { ShapeGeometry } from '#office/drawing/geometry/shape-geometry.ts'
import type { TransformedGeometryInfo } from '#office/drawing/geometry/transformed-geometry-info.ts'
import type { Matrix } from '#office/drawing/math/matrix.ts'
import type { MatrixArray } from '#office/drawing/math/matrix-util.ts'
import type { TransformRecord } from '#office/drawing/math/transform-record.ts'
import type { TextRectInfo } from '#office/model/schema/editable-type.ts'
import { type PageSides, stateOf } from '#office/schema/node-state.ts'

// The derived state of what lies on slides. As for documents, the named update function writes a value, and
// nobody else does. All lengths are px of the slide.

/** The state of boxes, groups and holders, and of pictures, charts and videos. */
export const floatingState = stateOf<FloatingState>
/** The state of what a box draws: shapes, lines, pictures, charts and videos. */
export const svgElementState = stateOf<SvgElementState>
/** The state of the text in a shape or holder. */
export const textBlockState = stateOf<TextBlockState>

export interface FloatingState {
  /** the object's place on the slide, whatever groups it is in; by "merge_transform" */
  transform: Readonly<TransformRecord>
  transform_matrix: MatrixArray
  /** of the group around the object; by "record_parent_transform_and_matrix" */
  parent_transform: Readonly<TransformRecord>
  parent_transform_matrix: MatrixArray
  /** something that it inherits is new, see `clearInheritFlag` */
  inherit: boolean
}

interface SvgElementState {
  /** of the box, never negative; by "set_size" */
  width: number
  height: number
  /** the box's place; by "set_size" */
  floating_transform: Readonly<TransformRecord>
  /** by "set_geometry" */
  geometry: ShapeGeometry
  /** by "set_path_config", as the next two */
  stroke: boolean
  fill: boolean
  path_config: PathConfig
  /** the outline at the box's size; its paths are made when it is drawn; by "set_shape_data" */
  geometryInfo: TransformedGeometryInfo
  /** where the shape has its text; by "calc_text_rect" */
  text_rect: TextArea
}

interface TextBlockState {
  /** where the shape has its text; by "set_parent_text_rect" */
  parent_text_rect: TextArea
  /** −1: top, 0: middle, 1: bottom; by "set_align" */
  vertical_align: number
  /** by "set_padding" */
  padding: PageSides
  /** the text's place in the shape's box; by "set_text_rect" */
  text_rect: TextArea
  /** by "set_text_rect_info" */
  text_rect_info: TextRectInfo
  /** mirrors the text of a mirrored shape back; by "set_text_block_transform_matrix" */
  text_block_transform_matrix: MatrixArray
  /** from the text's own coordinates to the slide's; by "set_editor_matrix", as the next */
  editor_matrix: Matrix
  reverse_matrix: Matrix
}

export interface TextArea {
  readonly left: number
  readonly top: number
  readonly width: number
  readonly height: number
}

/** For the text of a table, which has none, and of a shape before its own is worked out. */
export const noArea: TextArea = Object.freeze({ left: 0, top: 0, width: 0, height: 0 })
