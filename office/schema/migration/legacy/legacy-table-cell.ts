/*
 * Widens what table cells accept in old documents, by swapping the normalisers of their vertical
 * alignment and border styles for ones that parse CSS values.
 */
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import { normalizeBorderStyle } from '#office/model/dom/css-values.ts'
import type { NodeTypeClass } from '#office/model/schema/node-type.ts'
import { hasFlag } from '../../paragraph/textblock-class.ts'
import { borderAttrNames } from '../../tables/cell-borders.ts'
import { parseVerticalAlign } from '../../tables/html-cell-style.ts'

const styleNormalizer = (value: unknown) => normalizeBorderStyle(String(value))

/**
 * Built once and shared by all classes made below. Unlike those of addNormalizer, these
 * normalisers don't call the ones that were there before.
 */
const cellChanges = {
  verticalAlign: { normalizer: (value: unknown) => parseVerticalAlign(String(value)) },
  ...Object.fromEntries(
    borderAttrNames.map(({ style }) => [style, { normalizer: styleNormalizer }]),
  ),
}

/** Cells whose borders and alignment may be anything that CSS knows. */
export function LegacyTableCell(Base: NodeTypeClass): NodeTypeClass {
  // Checked when the class is made, so a wrong base fails before any document is read with it.
  if (!hasFlag(Base, 'isTableCell')) throw new Error('Unable to mixin TableCell.')
  return class extends Base {
    override get attrs(): AttrMap {
      return AttrSpec.mergeTypeAttrs(super.attrs, cellChanges)
    }
  }
}
