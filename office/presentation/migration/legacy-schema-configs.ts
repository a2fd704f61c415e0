/*
 * Describes the schemas of older presentations and the steps that bring their documents forward.
 * Each config has a `diff`, which changes node types, marks, groups or the preset of a base
 * schema, and mostly a list of steps that work on documents of that version. The table at the end
 * is read by position, so a config has to stand at the index of its version.
 */
import type { NodeSpecs } from '#office/model/schema/schema-spec.ts'
import { listSteps, mixinto } from '#office/schema/migration/legacy/config-parts.ts'
import {
  LegacyDiscussionMark,
  mixinStripLegacyCommentMarks,
  OrliCommentable,
} from '#office/schema/migration/legacy/legacy-comments.ts'
import { LegacyDummyMarkType } from '#office/schema/migration/legacy/legacy-dummy-mark.ts'
import { LegacyTableCell } from '#office/schema/migration/legacy/legacy-table-cell.ts'
import { createMarkMigrationMixins } from '#office/schema/migration/legacy/mark-migration-mixins.ts'
import { renewFontFamily, renewFontSize } from '#office/schema/migration/legacy/old-font-marks.ts'
import type {
  LegacySchemaConfig,
  LegacySchemaConfigs,
} from '#office/schema/migration/legacy-schemas.ts'
import { EraseMarkStep } from '#office/schema/migration/steps/erase-mark-step.ts'
import { FillEmptyTableRowStep } from '#office/schema/migration/steps/fill-empty-table-row-step.ts'
import { FlattenCommentStep } from '#office/schema/migration/steps/flatten-comment-step.ts'
import { FlattenNodeStep } from '#office/schema/migration/steps/flatten-node-step.ts'
import { RenameTextMarksStep } from '#office/schema/migration/steps/rename-text-marks-step.ts'
import { SeparateLinkStyleStep } from '#office/schema/migration/steps/separate-link-style-step.ts'
import { createDefaultPresentation } from '../schema/presentation-spec.ts'
import {
  LegacyHolderTextBlock,
  LegacySlideParagraph,
  SlideBulletList,
  SlideListItem,
  SlideOrderedList,
} from './legacy-types.ts'
import {
  PresentationAddSettingsMigrationStep,
  PresentationFlattenListStep,
  PresentationPrependBasicBlockStep,
  PresentationRefineTextblockStep,
} from './migration-steps.ts'

const paragraphs = ['paragraph', 'holder_paragraph']

/**
 * Used for two versions: version 12 renews the fonts in these blocks, and version 7 gives them
 * their legacy type, except for the block of dates.
 */
const holderTextBlocks = [
  'title_master_holder_text_block',
  'body_master_holder_text_block',
  'title_layout_holder_text_block',
  'body_layout_holder_text_block',
  'title_slide_holder_text_block',
  'sub_title_slide_holder_text_block',
  'body_slide_holder_text_block',
  'page_number_slide_holder_text_block',
  'date_time_slide_holder_text_block',
]

/**
 * One pair of renewing functions gives three mixins: for paragraphs, for the blocks around them,
 * and for the marks themselves. All three have to be applied, since font marks are also kept in
 * attributes such as `textMarks` and not just on text.
 */
const fonts = createMarkMigrationMixins({ font_family: renewFontFamily, font_size: renewFontSize })

/**
 * Needs no steps, as the mixins renew the values. A `font_size` without a value comes out as 11,
 * for example.
 */
const version12: LegacySchemaConfig = {
  diff: {
    nodes: {
      ...mixinto(paragraphs, fonts.mixinMarksBlock),
      ...mixinto(
        [...holderTextBlocks, 'text_block', 'table_block', 'shape_text_block', 'note'],
        fonts.mixinListContainer,
      ),
    },
    marks: { font_family: fonts.mixinMark, font_size: fonts.mixinMark },
  },
}

/** Presentations had no settings yet. */
const version11: LegacySchemaConfig = {
  diff: {
    nodes: { doc: { content: base => base!.replaceAll('settings', 'settings?') } },
    // Today's default presentation without its settings node. The content rule above makes
    // settings optional and doesn't forbid them, so a document of version 11 opens with or without
    // them.
    preset: schema => {
      const { content, ...root } = createDefaultPresentation(schema)
      return { ...root, content: content!.filter(({ type }) => type !== 'settings') }
    },
  },
  steps: listSteps(PresentationAddSettingsMigrationStep),
}

/**
 * Node types that could carry comments as a whole. Paragraphs are missing here because they get a
 * second mixin as well, which deals with comment marks.
 */
const commentedTypes = [
  'master',
  'layout',
  'slide',
  'title_master_holder',
  'sub_title_master_holder',
  'body_master_holder',
  'page_number_master_holder',
  'title_slide_holder',
  'sub_title_slide_holder',
  'body_slide_holder',
  'page_number_slide_holder',
  'object_group',
  'text_box',
  'table_box',
  'shape_box',
  'line_box',
  'image_box',
  'chart_box',
  'video_box',
  'table',
  'table_row',
  'table_cell',
]

/**
 * Comments were kept in an attribute of the node, with ids parted by spaces: "c d" becomes
 * `trackingSelf` of "c" and "d".
 */
const version8: LegacySchemaConfig = {
  diff: {
    nodes: {
      ...mixinto(commentedTypes, OrliCommentable),
      ...mixinto(paragraphs, Base => OrliCommentable(mixinStripLegacyCommentMarks(Base))),
    },
    marks: { discussion: LegacyDiscussionMark },
    // Nobody makes new presentations of this version, or of those before it.
    preset: null,
  },
  steps: listSteps(FlattenCommentStep),
}

/** The levels of a body placeholder were lists in lists: each level's paragraph beside the next list. */
function nestedLevels(): NodeSpecs {
  // Results in 18 node types: `item`, then `order_1` to `order_9` and `item_1` to `item_8`.
  const levels: Record<string, NodeSpecs[string]> = {
    item: { type: SlideListItem, content: 'holder_paragraph' },
  }
  // Each round links two levels. With level 1, `order_1` holds an `item` with the paragraph of
  // that level and then `item_1`, which holds `order_2`. Round 8 refers to `order_9`, so that has
  // to be added after the loop.
  for (let level = 1; level <= 8; level++) {
    levels[`order_${level}`] = { type: SlideOrderedList, content: `item item_${level}` }
    levels[`item_${level}`] = { type: SlideListItem, content: `order_${level + 1}` }
  }
  // The innermost level has no list after its item, which ends the chain.
  levels.order_9 = { type: SlideOrderedList, content: 'item' }
  return levels
}

/**
 * Allows both forms of a body: the nested lists that start with `order_1`, and one to nine
 * paragraphs beside each other, as flattening leaves them.
 */
const bodyStyles = {
  type: LegacyHolderTextBlock,
  content: '(holder_paragraph | order_1) holder_paragraph{0,8}',
}

/**
 * Joining both groups lets lists stand wherever blocks may. As `list_item` takes `basic_block+`,
 * it also lets lists stand in the items of other lists.
 */
const lists = ['ordered_list', 'bullet_list']

/**
 * The order of the entries in `nodes` matters. `bodyStyles` has to come after the mixins for
 * placeholders, because the later of two equal keys wins; placed before them, the two body blocks
 * would lose the content rule that admits `order_1`.
 */
const version7: LegacySchemaConfig = {
  diff: {
    nodes: {
      ...mixinto(paragraphs, LegacySlideParagraph),
      // The text block of dates has had its present form from the beginning.
      ...mixinto(
        holderTextBlocks.filter(name => name !== 'date_time_slide_holder_text_block'),
        LegacyHolderTextBlock,
      ),
      body_master_holder_text_block: bodyStyles,
      body_layout_holder_text_block: bodyStyles,
      table_row: { content: 'table_cell*' },
      table_cell: { type: LegacyTableCell },
      ordered_list: { type: SlideOrderedList, content: 'list_item+' },
      bullet_list: { type: SlideBulletList, content: 'list_item+' },
      list_item: { type: SlideListItem, content: 'basic_block+' },
      ...nestedLevels(),
    },
    groups: { block: base => [...base, ...lists], basic_block: base => [...base, ...lists] },
    marks: {
      empty: LegacyDummyMarkType,
      code: LegacyDummyMarkType,
      deletion: LegacyDummyMarkType,
      insertion: LegacyDummyMarkType,
    },
  },
  steps: listSteps(
    PresentationPrependBasicBlockStep,
    RenameTextMarksStep,
    PresentationRefineTextblockStep,
    FillEmptyTableRowStep,
    PresentationFlattenListStep,
    FlattenNodeStep,
    EraseMarkStep,
    SeparateLinkStyleStep,
  ),
}

/** Of presentations, by version. The first seven are raised as JSON; 9 and 10 brought nothing new. */
export const presentationLegacySchemaConfigs: LegacySchemaConfigs = [
  ...Array.from({ length: 7 }, () => null),
  version7,
  version8,
  {},
  {},
  version11,
  version12,
]
