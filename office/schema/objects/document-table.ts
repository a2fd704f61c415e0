import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap, AttrValues } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RenderAttrs, RenderSpec } from '#office/model/rendering/render-spec.ts'
import { addInlineStyle } from '#office/model/schema/add-inline-style.ts'
import type { TextRectInfo } from '#office/model/schema/editable-type.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'
import { footnoteAttrs } from '../footnote-attrs.ts'
import { tableState } from '../node-state.ts'
import { BasicTableType } from '../tables/table.ts'

export const placeAttrs = {
  ...footnoteAttrs,
  align: AttrSpec.createOptional({
    empty_value: 'left',
    normalizer: ['left', 'right', 'center', 'justify'],
  }),
  /** px from the left of the text, for tables aligned to the left */
  indent: AttrSpec.createOptional({ empty_value: 0 }),
  /**
   * px from the left margin to both ends of the words, for a table that is the frame of a paragraph: the frame may run on
   * behind a drawing that the words keep clear of.
   */
  wordsLeft: AttrSpec.createOptional({ normalizer: 'number' }),
  wordsRight: AttrSpec.createOptional({ normalizer: 'number' }),
  /** It stands at the foot of its page, if nothing is seen below it there. */
  isAtFoot: AttrSpec.createOptional({ empty_value: false, normalizer: 'boolean' }),
} satisfies AttrMap

/** px beside a table, within the text around it */
interface Margins {
  readonly left: number
  readonly right: number
}

/** A table with a place of its own between the sides of the text. */
export class DocumentTableType extends BasicTableType {
  override get attrs(): AttrMap {
    return { ...super.attrs, ...placeAttrs }
  }

  override getTextRectInfo(table: Node): TextRectInfo {
    const { left, width } = super.getTextRectInfo(table)
    return { left: left + marginsOf(table).left, width }
  }

  override renderAttrsJson(attrs: AttrValues, table: Node, options: RenderOptions): AttrValues {
    return {
      ...super.renderAttrsJson(attrs, table, options),
      align: alignOf(table),
      indent: indentOf(table),
    }
  }

  override toDOM(table: Node, options: RenderOptions): RenderSpec | null {
    const spec = super.toDOM(table, options)
    if (!Array.isArray(spec)) return spec
    const [tag, attrs, ...children] = spec
    const isCopy = options.target === 'clipboard'
    const style = isCopy ? copiedMargins(table) : drawnMargins(table)
    return [tag, addInlineStyle(attrs as RenderAttrs, style), ...children]
  }
}

function alignOf(table: Node): string {
  return table.getAttrValue('align')!
}

function indentOf(table: Node): number {
  return Number(table.getAttrValue('indent')) || 0
}

function marginsOf(table: Node): Margins {
  const room =
    (tableState(table).parent_text_rect_info?.width ?? 0) - (tableState(table).width ?? 0)
  const align = alignOf(table)
  // Only lines of text can be justified: such a table stands in the middle.
  if (align === 'center' || align === 'justify') return { left: room / 2, right: room / 2 }
  if (align === 'right') return { left: room, right: 0 }
  const indent = indentOf(table)
  return { left: indent, right: room - indent }
}

function drawnMargins(table: Node): Record<string, string> {
  const { left, right } = marginsOf(table)
  return { 'margin-left': `${left}px`, 'margin-right': `${right}px` }
}

/** For other programs, whose text has another width. */
function copiedMargins(table: Node): Record<string, string> {
  const align = alignOf(table)
  if (align === 'left') return { 'margin-left': `${indentOf(table)}px`, 'margin-right': 'auto' }
  return { 'margin-left': 'auto', 'margin-right': align === 'right' ? '0px' : 'auto' }
}
