/*
 * Describes the document schemas of versions 7 to 12 as differences, each from the version after
 * it, with the steps that raise a document to that next version. Schemas are derived from the
 * newest down to the oldest, so a change made here for one version also reaches the older ones
 * unless they override it. The place in the list at the end is the version number, which is why
 * versions without a schema or without changes still need an entry.
 */
import type { Node } from '#office/model/nodes/node.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import { createStyleEditor } from '../../spec/empty-document.ts'
import type { LegacySchemaConfig, LegacySchemaConfigs } from '../legacy-schemas.ts'
import { DocumentAddSettingsMigrationStep } from '../steps/add-settings-step.ts'
import { ConvertGraphMigrationStep } from '../steps/convert-graph-step.ts'
import { EraseMarkStep } from '../steps/erase-mark-step.ts'
import { FillEmptyTableRowStep } from '../steps/fill-empty-table-row-step.ts'
import { FlattenCommentStep } from '../steps/flatten-comment-step.ts'
import { FlattenListStep } from '../steps/flatten-list-step.ts'
import { FlattenNodeStep } from '../steps/flatten-node-step.ts'
import { InheritCustomStyleStep } from '../steps/inherit-custom-style-step.ts'
import { MergeHeadingParagraphStep } from '../steps/merge-heading-paragraph-step.ts'
import { MoveInvisiblePositionMigrationStep } from '../steps/move-invisible-position-step.ts'
import { DocumentPrependBasicBlockStep } from '../steps/prepend-basic-block-step.ts'
import { RefineTextblockStep } from '../steps/refine-textblock-step.ts'
import { RenameTextMarksStep } from '../steps/rename-text-marks-step.ts'
import { SeparateLinkStyleStep } from '../steps/separate-link-style-step.ts'
import { listSteps, mixinto } from './config-parts.ts'
import {
  LegacyDeletionMark,
  LegacyDiscussionMark,
  LegacyInsertionMark,
  mixinStripLegacyCommentMarks,
  OrliCommentable,
} from './legacy-comments.ts'
import {
  LegacyBulletListType,
  LegacyDummyContainerType,
  LegacyListItemType,
  LegacyOrderedListType,
} from './legacy-containers.ts'
import { LegacyDummyMarkType } from './legacy-dummy-mark.ts'
import { LegacyGraph } from './legacy-graph.ts'
import { LegacyHeading, LegacyParagraph, TextMark } from './legacy-paragraph.ts'
import { LegacyTableCell } from './legacy-table-cell.ts'
import { createMarkMigrationMixins } from './mark-migration-mixins.ts'
import { renewFontFamily, renewFontSize } from './old-font-marks.ts'

/**
 * Versions 12 and 8 change both types, while version 7 changes only `paragraph`.
 */
const paragraphs = ['paragraph', 'style_paragraph']

/**
 * One set of changes for the three places that hold font marks: text, paragraph styles and lists.
 * A place left out of version 12 would keep its old values.
 */
const fonts = createMarkMigrationMixins({ font_family: renewFontFamily, font_size: renewFontSize })

/**
 * Has no steps of its own, because the mixins renew the fonts while the schema reads the document.
 * Older versions inherit them.
 */
const version12: LegacySchemaConfig = {
  diff: {
    nodes: {
      ...mixinto(paragraphs, fonts.mixinMarksBlock),
      ...mixinto(['edit_area', 'text_box', 'header', 'footer'], fonts.mixinListContainer),
    },
    marks: { font_family: fonts.mixinMark, font_size: fonts.mixinMark },
  },
}

/**
 * Settings may be absent here, and the step adds them. Versions 7 to 9 inherit the optional form,
 * so they needn't repeat it.
 */
const version10: LegacySchemaConfig = {
  diff: { nodes: { doc: { content: base => base!.replaceAll('settings', 'settings?') } } },
  steps: listSteps(DocumentAddSettingsMigrationStep),
}

/**
 * Each of the two names in the content of `doc` becomes a bracketed choice of both. Version 7
 * searches for these brackets with a pattern, so a change to their form must be matched there.
 */
const version9: LegacySchemaConfig = {
  diff: {
    nodes: {
      doc: {
        // The two could stand in either order.
        content: base =>
          base!.replaceAll(/style_editor|invisible/g, name =>
            name === 'invisible' ? '(style_editor | invisible)' : '(invisible | style_editor)',
          ),
      },
      invisible: { content: '(drawing | graph | image)*' },
      graph: { type: LegacyGraph },
    },
    groups: { inline: base => [...base, 'graph'] },
    preset: createDocumentOfVersion9,
  },
  steps: listSteps(ConvertGraphMigrationStep, MoveInvisiblePositionMigrationStep),
}

/**
 * Puts the `invisible` node before the style editor, one of the two orders that the content of
 * `doc` allows in this version.
 */
function createDocumentOfVersion9(schema: Schema): Node {
  const invisible = schema.nodeType('invisible').createFilled()
  return schema.nodeType('doc').createFilled(null, [invisible, createStyleEditor(schema)])
}

/**
 * Paragraphs are not in this list, since version 8 gives them the same mixin together with the one
 * that strips marks. That one throws for types that aren't marks blocks.
 */
const commentedBlocks = [
  'table',
  'table_row',
  'table_cell',
  'navigation',
  'horizontal_rule',
  'page_break',
]

/**
 * For paragraphs the stripping mixin is applied first and the attribute for block comments is
 * added around it. Version 7 builds on these classes, so its paragraphs have both as well.
 */
const version8: LegacySchemaConfig = {
  diff: {
    nodes: {
      ...mixinto(paragraphs, Base => OrliCommentable(mixinStripLegacyCommentMarks(Base))),
      ...mixinto(commentedBlocks, OrliCommentable),
    },
    marks: {
      discussion: LegacyDiscussionMark,
      insertion: LegacyInsertionMark,
      deletion: LegacyDeletionMark,
    },
    // Not that of version 9, which would be passed on to this one.
    preset: null,
  },
  steps: listSteps(FlattenCommentStep),
}

/**
 * The content of `doc` is edited as text: the pattern finds the two bracketed groups that version
 * 9 wrote and puts a question mark after the second. Were they not side by side, nothing would be
 * replaced and the second would stay required.
 */
const version7: LegacySchemaConfig = {
  diff: {
    nodes: {
      paragraph: { type: Base => LegacyParagraph(TextMark(Base)) },
      // Starts from the paragraph's item and puts the heading mixin outermost, so a heading has
      // the old paragraph attributes as well as `orlihead` and `level`.
      heading: (_item, { paragraph }) => ({
        ...paragraph,
        type: LegacyHeading(LegacyParagraph(TextMark(paragraph!.type))),
      }),
      table_row: { content: 'table_cell*' },
      table_cell: { type: LegacyTableCell },
      ordered_list: { type: LegacyOrderedListType, content: 'list_item+' },
      bullet_list: { type: LegacyBulletListType, content: 'list_item+' },
      list_item: { type: LegacyListItemType, content: 'basic_block block*' },
      blockquote: { type: LegacyDummyContainerType, content: 'block+' },
      // The next version has two groups in brackets, for the styles and the drawings. Here the second one may be absent.
      doc: { content: base => base!.replace(/\([^)]*\)\s*\([^)]*\)/, '$&?') },
    },
    groups: {
      block: base => [...base, 'heading', 'ordered_list', 'bullet_list', 'blockquote'],
      // Without `blockquote`, unlike `block` above. As a list item is 'basic_block block*', it may
      // begin with a heading or another list, but a quote can only follow.
      basic_block: base => [...base, 'heading', 'ordered_list', 'bullet_list'],
    },
    marks: { code: LegacyDummyMarkType },
  },
  // In this order: paragraphs learn which list they are in before the nodes of lists are dissolved, for example.
  steps: listSteps(
    DocumentPrependBasicBlockStep,
    RenameTextMarksStep,
    RefineTextblockStep,
    FillEmptyTableRowStep,
    FlattenListStep,
    FlattenNodeStep,
    EraseMarkStep,
    SeparateLinkStyleStep,
    MergeHeadingParagraphStep,
    InheritCustomStyleStep,
  ),
}

/** Of documents, by version. The first seven are raised as JSON; version 11 brought nothing new. */
export const legacySchemaConfigs: LegacySchemaConfigs = [
  ...Array.from({ length: 7 }, () => null),
  version7,
  version8,
  version9,
  version10,
  {},
  version12,
]
