import { presetNames } from '#office/drawing/presets/preset-shapes.ts'

/** Where a document's name for a shape isn't the preset's own. */
const documentNames: readonly (readonly [shapeType: string, preset: string])[] = [
  ['connect_line', 'bentConnector3'],
  ['rect_round', 'roundRect'],
  ['rect_single_snip', 'snip1Rect'],
  ['rect_snip_same_side', 'snip2SameRect'],
  ['rect_snip_diagonal', 'snip2DiagRect'],
  ['rect_snip_round', 'snipRoundRect'],
  ['rect_single_round', 'round1Rect'],
  ['rect_round_same_side', 'round2SameRect'],
  ['rect_round_diagonal', 'round2DiagRect'],
  ['right_triangle', 'rtTriangle'],
  ['rect_frame', 'frame'],
  ['half_frame', 'halfFrame'],
  ['l_shape', 'corner'],
  ['diagonal_stripe', 'diagStripe'],
  ['cross', 'plus'],
  ['block_arc', 'blockArc'],
  ['folded_corner', 'foldedCorner'],
  ['lightning_bolt', 'lightningBolt'],
  ['4_point_star', 'star4'],
  ['arrow', 'rightArrow'],
  ['arrow_left', 'leftArrow'],
  ['arrow_up', 'upArrow'],
  ['arrow_down', 'downArrow'],
  ['arrow_left_right', 'leftRightArrow'],
  ['arrow_up_down', 'upDownArrow'],
  ['arrow_striped', 'stripedRightArrow'],
  ['arrow_notched', 'notchedRightArrow'],
  ['arrow_pentagon', 'homePlate'],
  ['arrow_chevron', 'chevron'],
]

/** The shape whose outline comes with the drawing itself. */
export const customGeometryType = 'customGeometry'

const renamedPresets = new Set(documentNames.map(([, preset]) => preset))

/** From the name that a drawing gives its outline to a preset; no two types name the same one. */
export const shapeTypeToPreset: ReadonlyMap<string, string> = new Map([
  ...presetNames
    .filter(name => !renamedPresets.has(name))
    .map((name): [string, string] => [name, name]),
  ...documentNames,
  [customGeometryType, customGeometryType],
])

const presetToShapeType = new Map([...shapeTypeToPreset].map(([type, preset]) => [preset, type]))

/** The shape type under which drawings name a preset. */
export function shapeTypeOfPreset(preset: string): string | undefined {
  return presetToShapeType.get(preset)
}
