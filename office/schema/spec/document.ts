/*
 * Builds the schema of documents by merging their own node types, groups and settings into the
 * base that they share with presentations. Content expressions are put together as strings, some
 * from the lists of heading styles and page types, so those lists decide how many children a
 * document must have. The groups extend the base ones through functions that get the base names.
 * The merged spec then makes the one schema object that is exported, with its preset, parsers and
 * first selection.
 */
import { documentVersion } from '#common/files/document-versions.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { mergeSpec } from '#office/model/schema/merge-spec.ts'
import type { SchemaSpecOverride } from '#office/model/schema/schema-spec.ts'
import type { MultiSelection } from '#office/model/selection/multi-selection.ts'
import { SelectionRange } from '#office/model/selection/selection-range.ts'
import { TrackingSchema } from '#office/model/tracking/tracking-schema.ts'
import { DocumentType } from '../containers/document-root.ts'
import { DocumentSettings } from '../containers/document-settings.ts'
import { EditAreaType } from '../containers/edit-area.ts'
import { FooterType, HeaderType } from '../containers/header-footer.ts'
import { InvisibleType } from '../containers/invisible.ts'
import { PageType } from '../containers/page.ts'
import { DECORATOR_PAGE_TYPES, PageDecorateType } from '../containers/page-decorate.ts'
import {
  PageNumberBlockType,
  PageNumberTextType,
  PageNumberType,
} from '../containers/page-number.ts'
import { StyleEditorType } from '../containers/style-editor.ts'
import { PageFieldType } from '../marks/page-field.ts'
import { ChartType } from '../objects/chart.ts'
import { DocumentTableType } from '../objects/document-table.ts'
import { DocumentTextBox } from '../objects/document-text-box.ts'
import { Connector, Picture, Shape } from '../objects/drawing.ts'
import { HorizontalRuleType } from '../objects/horizontal-rule.ts'
import { ImageType } from '../objects/image.ts'
import { NavigationType } from '../objects/navigation.ts'
import { PageBreakType } from '../objects/page-break.ts'
import { DocumentParagraph } from '../paragraph/document-paragraph.ts'
import { headingConfigs } from '../paragraph/heading-configs.ts'
import { HeadingParser } from '../paragraph/heading-parser.ts'
import { StyleParagraphType } from '../paragraph/style-paragraph.ts'
import { baseSchemaSpec } from './base.ts'
import { createEmptyDocument } from './empty-document.ts'

/**
 * At least one block, and the first must be a basic one: a paragraph or a horizontal rule. A table
 * or `navigation` can follow but can't come first.
 */
const blocks = 'basic_block block*'

/** The style of text, then that of each heading level. */
const styleEditorContent = headingConfigs
  .map(({ id, level }) =>
    id ? `style_paragraph[headingId="${id}",headingLevel=${level}]` : 'style_paragraph',
  )
  .join(' ')

/**
 * Each name is paired with each page type, headers first. Two types `a` and `b` would give header
 * a, header b, footer a, footer b, then `page_num`. These are required in just this order, and
 * only the headers and footers after the page number are free in kind and number.
 */
const decoratorContent = [
  ...['header', 'footer'].flatMap(name =>
    DECORATOR_PAGE_TYPES.map(type => `${name}[type="${type}"]`),
  ),
  'page_num',
  // those of later sections
  '(header | footer)*',
].join(' ')

/** What documents add to the vocabulary that they share with presentations. */
export const documentSpec = {
  name: 'document',
  version: documentVersion,
  nodes: {
    paragraph: { type: DocumentParagraph },
    table: { type: DocumentTableType },
    doc: {
      type: DocumentType,
      content: 'settings style_editor invisible edit_area page_decorate',
    },
    settings: { type: DocumentSettings },
    style_editor: { type: StyleEditorType, content: styleEditorContent },
    style_paragraph: { type: StyleParagraphType, content: 'inline<_>*' },
    invisible: { type: InvisibleType, content: 'drawing*' },
    edit_area: { type: EditAreaType, content: 'basic_block (block | first_level_block)*' },
    page: { type: PageType, content: 'block*' },
    navigation: { type: NavigationType, content: blocks },
    horizontal_rule: { type: HorizontalRuleType },
    page_break: { type: PageBreakType },
    image: { type: ImageType },
    chart: { type: ChartType },
    shape: { type: Shape, content: 'text_box' },
    connector: { type: Connector },
    picture: { type: Picture },
    text_box: { type: DocumentTextBox, content: blocks },
    page_decorate: { type: PageDecorateType, content: decoratorContent },
    header: { type: HeaderType, content: blocks },
    footer: { type: FooterType, content: blocks },
    page_num: { type: PageNumberType, content: 'page_num_block' },
    page_num_block: { type: PageNumberBlockType, content: 'page_num_text<_>' },
    page_num_text: { type: PageNumberTextType },
  },
  groups: {
    // The base has `paragraph` alone, so this gives `paragraph`, `horizontal_rule`. Page breaks
    // are left out here and in `block`, which keeps them out of headers, footers and text boxes.
    // Only `edit_area` names `first_level_block`.
    basic_block: base => afterParagraph(base, 'horizontal_rule'),
    // From `paragraph`, `table` this makes `paragraph`, `horizontal_rule`, `navigation`, `table`.
    block: base => afterParagraph(base, 'horizontal_rule', 'navigation'),
    first_level_block: ['page_break'],
    // The new types go to the end, so `text` stays the first inline type. `drawing` below holds
    // just three of them, which is why `invisible` takes a picture but no chart.
    inline: base => [...base, 'shape', 'connector', 'picture', 'image', 'chart'],
    drawing: ['shape', 'connector', 'picture'],
  },
  marks: { page_field: PageFieldType },
  preset: createEmptyDocument,
  parsers: { heading: () => new HeadingParser() },
  getInitialSelection,
} satisfies SchemaSpecOverride

/**
 * `paragraph` is listed above with a type alone, so its content expression has to come from the
 * base through this merge.
 */
export const documentSchemaSpec = mergeSpec(baseSchemaSpec, documentSpec)

/** The schema of word-processing documents. Older ones are raised to it before they are read. */
export const documentSchema = new TrackingSchema(documentSchemaSpec)

/** Where content needs a node, one of the first type is made: the paragraph stays in front. */
function afterParagraph(names: readonly string[], ...added: readonly string[]): readonly string[] {
  // `toSpliced` returns a new list, so the base spec, which presentations use too, isn't changed.
  // In a list without `paragraph`, `indexOf` gives -1 and the added names would go to the very
  // front, at index 0.
  return names.toSpliced(names.indexOf('paragraph') + 1, 0, ...added)
}

/** The first place for text in the body. */
function getInitialSelection(root: RootNode): MultiSelection {
  // The search starts just past the offset found for the body and goes forward to a place for
  // text. If it yields no selection, the general initial one of the root is used. As a function
  // declaration this is hoisted, so the spec above can refer to it while the module loads.
  const $start = root.resolve(root.queryChildOffset('edit_area', true) + 1)
  return (
    SelectionRange.findNear($start, 1, { text_only: true }).toMultiSelection() ??
    SelectionRange.findInitial(root)
  )
}
