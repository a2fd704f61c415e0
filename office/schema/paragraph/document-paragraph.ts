import { own } from '#common/own.ts'
import { markerSpace } from '#common/text/engine-measures.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap, AttrValues } from '#office/model/attrs/attr-values.ts'
import { normalizeColor } from '#office/model/dom/color.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RenderAttrs } from '#office/model/rendering/render-spec.ts'
import { addInlineStyle } from '#office/model/schema/add-inline-style.ts'
import type { ParseContext, RunningParse } from '#office/model/schema/parse-context.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'
import { clearInheritFlag } from '#office/model/state/inherit-flag.ts'
import { STATE_NONE, STATE_UPDATE } from '#office/model/state/ranks.ts'
import type { StateMap } from '#office/model/state/state-map.ts'
import type { CustomStyle, DocumentGlobalState } from '../containers/document-global-state.ts'
import { footnoteAttrs, footnoteReferences } from '../footnote-attrs.ts'
import { paragraphState } from '../node-state.ts'
import { directionOf } from './direction.ts'
import { HeadingBlock, headingLevelOf } from './heading.ts'
import { lineSpaceAttrs } from './line-space-attrs.ts'
import { BasicParagraph } from './paragraph.ts'

export const coloredAttrs = {
  backgroundColor: AttrSpec.createOptional({ empty_value: 'transparent' }),
} satisfies AttrMap

class ColoredParagraph extends BasicParagraph {
  override get cssAttrs(): AttrMap {
    return { ...super.cssAttrs, ...coloredAttrs }
  }

  override renderAttrsDom(attrs: RenderAttrs, node: Node, options: RenderOptions): RenderAttrs {
    const rendered = super.renderAttrsDom(attrs, node, options)
    const color = this.getCssAttrs(node).backgroundColor
    if (!color) return rendered
    return addInlineStyle(
      rendered,
      options.target === 'clipboard' ? ground(color) : pageGround(node, color),
    )
  }

  override parseAttrsFromParser(
    attrs: AttrValues,
    parser: RunningParse,
    context: ParseContext,
  ): AttrValues {
    const parsed = super.parseAttrsFromParser(attrs, parser, context)
    const color = parser.getMarkValue('background_color')
    return color ? { ...parsed, backgroundColor: color } : parsed
  }
}

const ground = (color: string): Record<string, string> => ({ 'background-color': color })

/**
 * The paragraph's colour on pages. It lies behind the lines and the marker alone, though the paragraph's element is as wide
 * as the text around it. And it reaches below the next paragraph: browsers smooth the edges of enlarged blocks, which would
 * leave a light line between two dark ones. Only the picture of a border can do both.
 */
function pageGround(node: Node, color: string): Record<string, string> {
  const { parent_text_rect_info: room, text_rect_info: lines } = paragraphState(node)
  // The value goes into a longer CSS text, in which anything but a colour could be an address to load.
  const paint = normalizeColor(color, { simple: true })
  if (!room || !lines || !paint || paint === 'transparent') return ground(color)
  const first = paragraphState(node).first_text_rect_info ?? lines
  // px by which the first line begins before the others, as one with a marker does
  const hanging = Math.max(0, lines.left - first.left)
  const align = String(paragraphState(node).css_attrs?.textAlign ?? 'left')
  const isMirrored = hanging > 0 && directionOf(node, node.textDescendants(), align) === 'rtl'
  const start = lines.left - room.left - (isMirrored ? 0 : hanging)
  const end = room.left + room.width - lines.left - lines.width - (isMirrored ? hanging : 0)
  const [left, right] = [Math.max(0, start), Math.max(0, end)]
  const inside = `transparent ${left}px, ${paint} ${left}px calc(100% - ${right}px), transparent 0`
  const outside = `0 ${Math.max(0, -end)}px var(--orli-o-below-ground, 0) ${Math.max(0, -start)}px`
  return { 'border-image': `linear-gradient(to right, ${inside}) 0 fill / 0 / ${outside}` }
}

/** What the paragraphs of a document's text and its style paragraphs have in common. */
export class DocumentBaseParagraph extends HeadingBlock(ColoredParagraph) {
  /** For editors; nothing here calls it. */
  getCustomizeColors(node: Node): string | undefined {
    return own(node.attrs, 'backgroundColor') as string | undefined
  }
}

/** Where a page may end within the paragraph or behind it. */
export const pageEndAttrs = {
  ...footnoteAttrs,
  /** The next block begins on the page where the paragraph ends. */
  keepWithNext: AttrSpec.createOptional({ empty_value: false, normalizer: 'boolean' }),
  /** Against widows and orphans: at least this many of its first lines, and of its last ones, stand on one page. */
  linesTogether: AttrSpec.createOptional({ normalizer: 'number' }),
  footnotes: footnoteReferences,
  /** where its author saw pages begin within the paragraph: how many characters stand before each of these places */
  pageStarts: AttrSpec.createOptional({
    normalizer: AttrSpec.createArrayNormalizer(AttrSpec.createOptional({ normalizer: 'number' }), {
      pruneEmpty: true,
    }),
  }),
} satisfies AttrMap

/** What the layout of the lines has to know beside `lineSpaceAttrs`. */
export const lineLayoutAttrs = {
  /** Its text goes on in the next paragraph, as it is too long for one: its last line is as full as others. */
  goesOn: AttrSpec.createOptional({ empty_value: false, normalizer: 'boolean' }),
  /** Words and numbers of other scripts stand a little apart from the East Asian text around them. */
  hasScriptGaps: AttrSpec.createOptional({ empty_value: false, normalizer: 'boolean' }),
  /** In a text with numbers beside its lines, these have none and don't count. */
  skipsLineNumbers: AttrSpec.createOptional({ empty_value: false, normalizer: 'boolean' }),
  /** No line ends within a Korean word. */
  keepsKoreanWords: AttrSpec.createOptional({ empty_value: false, normalizer: 'boolean' }),
} satisfies AttrMap

export const markerAttrs = {
  /** px by which its list's marker is moved towards the text, where it is aligned to the left */
  markerShift: AttrSpec.createOptional({ empty_value: 0, normalizer: 'nonNegativeNumber' }),
  /** px between its list's marker, where that is aligned to the right, and the text */
  markerSpace: AttrSpec.createOptional({
    empty_value: markerSpace.document,
    normalizer: 'nonNegativeNumber',
  }),
  /** px by which its list's marker makes the first line higher than the others */
  markerRise: AttrSpec.createOptional({ empty_value: 0, normalizer: 'nonNegativeNumber' }),
} satisfies AttrMap

/** The paragraph of a document's text. It takes the style of its heading level, or that of all text. */
export class DocumentParagraph extends DocumentBaseParagraph {
  override get attrs(): AttrMap {
    return {
      ...super.attrs,
      ...pageEndAttrs,
      ...lineSpaceAttrs,
      ...lineLayoutAttrs,
      ...markerAttrs,
    }
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    map.register(map.UPDATE_START, this.name, 'inherit_style', null, (node, state) =>
      inheritStyle(node, (state as DocumentGlobalState).getCustomStyle(styleLevelOf(node))),
    )
    map.register(map.UPDATE_END, this.name, 'clear_inherit_flag', null, clearInheritFlag)
  }
}

/** The level of the style that a paragraph has, or a style paragraph gives; −1 for no heading. */
export function styleLevelOf(node: Node): number {
  return own(node.attrs, 'headingId') == null ? -1 : headingLevelOf(node)
}

function inheritStyle(node: Node, style: CustomStyle | undefined): number {
  const before = paragraphState(node)
  const isSame =
    before.inherited_text_marks_json === style?.marks_json &&
    before.inherited_text_marks === style?.marks &&
    before.inherited_css_attrs === style?.css &&
    before.inherited_tab_attrs === style?.tab
  if (isSame) return STATE_NONE
  node.setState('inherited_text_marks_json', style?.marks_json)
  node.setState('inherited_text_marks', style?.marks)
  node.setState('inherited_css_attrs', style?.css)
  node.setState('inherited_tab_attrs', style?.tab)
  node.setState('inherit', true)
  return STATE_UPDATE
}
