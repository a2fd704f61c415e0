import { shapeTypeToPreset } from '#office/drawing/geometry/shape-types.ts'
import { rarePresetNames } from '#office/drawing/presets/rare-preset-names.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { isRecord } from '#office/model/values/records.ts'

const rarePresets: ReadonlySet<string> = new Set(rarePresetNames)

/** Whether a drawing of the document has an outline that the page loads only when it is needed. */
export function hasRareShape({ attrs, content }: NodeJson): boolean {
  return (attrs !== undefined && namesRareShape(attrs)) || (content?.some(hasRareShape) ?? false)
}

function namesRareShape(attrs: NonNullable<NodeJson['attrs']>): boolean {
  const { config, shape_type, line_type } = attrs
  // Drawings in texts name their shape in `config`, those on slides in attributes.
  return [shape_type, line_type, isRecord(config) && config.type].some(isRare)
}

function isRare(shapeType: unknown): boolean {
  const preset = typeof shapeType === 'string' && shapeTypeToPreset.get(shapeType)
  return typeof preset === 'string' && rarePresets.has(preset)
}
