import { own } from '#common/own.ts'
import { markerSpace } from '#common/text/engine-measures.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { clearInheritFlag } from '#office/model/state/inherit-flag.ts'
import { STATE_NONE, STATE_UPDATE } from '#office/model/state/ranks.ts'
import type { StateMap } from '#office/model/state/state-map.ts'
import type { CustomStyle, DocumentGlobalState } from '../containers/document-global-state.ts'
import { footnoteAttrs, footnoteReferences } from '../footnote-attrs.ts'
import { paragraphState } from '../node-state.ts'
import { ColoredParagraph } from './colored-paragraph.ts'
import { HeadingBlock, headingIdOf, headingLevelOf } from './heading.ts'
import { lineSpaceAttrs } from './line-space-attrs.ts'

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
  return headingIdOf(node) === undefined ? -1 : headingLevelOf(node)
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
