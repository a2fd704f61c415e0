/*
 * Defines what a presentation may consist of: the node types, the content each accepts, and the
 * groups these content rules refer to. `styleHolders` and `slideHolders` generate the entries for
 * placeholders, which would otherwise be repeated for each kind and level. The result is merged
 * with the base spec into `presentationSchemaSpec`, from which `presentation-schema.ts` builds the
 * schema. Two functions serve that schema later: one supplies a new document, the other picks what
 * is selected first.
 */
import { presentationVersion } from '#common/files/document-versions.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { mergeSpec } from '#office/model/schema/merge-spec.ts'
import type { NodeTypeClass } from '#office/model/schema/node-type.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import type { NodeItemSpec, SchemaSpecOverride } from '#office/model/schema/schema-spec.ts'
import type { MultiSelection } from '#office/model/selection/multi-selection.ts'
import { SelectionRange } from '#office/model/selection/selection-range.ts'
import { baseSchemaSpec } from '#office/schema/spec/base.ts'
import { holderLevelCount, holderListId } from '../holder-list.ts'
import {
  LayoutBackgroundType,
  MasterBackgroundType,
  SlideBackgroundType,
} from '../nodes/backgrounds.ts'
import {
  ChartBoxType,
  ImageBoxType,
  LineBoxType,
  ShapeBoxType,
  TextBoxType,
  VideoBoxType,
} from '../nodes/boxes.ts'
import { SlideChartType } from '../nodes/chart.ts'
import {
  LayoutContainerType,
  MasterContainerType,
  SlideContainerType,
} from '../nodes/containers.ts'
import {
  LayoutContentContainerType,
  MasterContentContainerType,
  SlideContentContainerType,
} from '../nodes/content-containers.ts'
import { DateTimeType, PageNumberType } from '../nodes/fields.ts'
import {
  LayoutHolderShapeType,
  MasterHolderShapeType,
  SlideHolderShapeType,
} from '../nodes/holder-shapes.ts'
import {
  LayoutHolderTextBlockType,
  MasterHolderTextBlockType,
  SlideHolderTextBlockType,
} from '../nodes/holder-text-blocks.ts'
import {
  type HolderKindName,
  type HolderLevel,
  holderKindNames,
  holderTypeClass,
} from '../nodes/holders.ts'
import { SlideImageType } from '../nodes/image.ts'
import { SlideLineType } from '../nodes/line.ts'
import { NoteType } from '../nodes/note.ts'
import { ObjectGroupType } from '../nodes/object-group.ts'
import { HolderParagraphType, PresentationParagraphType } from '../nodes/paragraphs.ts'
import { PresentationType } from '../nodes/root.ts'
import { PresentationSettings } from '../nodes/settings.ts'
import { SlideShapeType, TextShapeType } from '../nodes/shapes.ts'
import { LayoutType, MasterType, SlideType } from '../nodes/slides.ts'
import { TableBlockType } from '../nodes/table-block.ts'
import { TableBoxType } from '../nodes/table-box.ts'
import { SlideTableType } from '../nodes/tables.ts'
import { ShapeTextBlockType, TextBlockType } from '../nodes/text-blocks.ts'
import { VideoType } from '../nodes/video.ts'
import { defaultPresentationJson } from './default-presentation.ts'

/**
 * The names run like `title_slide_holder`, `title_slide_holder_shape` and
 * `title_slide_holder_text_block`. The entries are optional because not every combination exists:
 * a master has no shape or text block named after its page number.
 */
type HolderName = `${HolderKindName}_${HolderLevel}_holder`

/** Holders, their shapes and the text in these. */
type HolderSpecs = { [Name in `${HolderName}${'' | '_shape' | '_text_block'}`]?: NodeItemSpec }

/**
 * Used both for the generated node entries and for the groups of content objects, so a new holder
 * kind becomes allowed in its containers without a further change here.
 */
const holderNames = (level: string) => holderKindNames.map(kind => `${kind}_${level}_holder`)

/** One paragraph for each level of a list. */
const bodyLevels = Array.from(
  { length: holderLevelCount },
  (_, level) => `holder_paragraph[listId="${holderListId}",listLevel=${level}]`,
).join(' ')

/** On masters and layouts all holders but the body hold a title's text. */
function styleHolders(
  level: 'master' | 'layout',
  shape: NodeTypeClass,
  textBlock: NodeTypeClass,
): HolderSpecs {
  // Each kind gets an outer node, but these share two chains of inner ones. For `sub_title` on a
  // layout, `sub_title_layout_holder` contains `title_layout_holder_shape`, which contains
  // `title_layout_holder_text_block`, which contains one `holder_paragraph`.
  const holders = holderKindNames.map(kind => {
    const textKind = kind === 'body' ? 'body' : 'title'
    const content = `${textKind}_${level}_holder_shape`
    return [`${kind}_${level}_holder`, { type: holderTypeClass(level, kind), content }]
  })
  // A title's text block takes exactly one paragraph, while a body's takes one for each list level
  // in rising order. `levels` in `slide-json.ts` is made from the same count and list id, so the
  // default master and layouts fit this rule. A paragraph too few or out of order makes the
  // content invalid.
  return {
    ...Object.fromEntries(holders),
    [`title_${level}_holder_shape`]: { type: shape, content: `title_${level}_holder_text_block` },
    [`body_${level}_holder_shape`]: { type: shape, content: `body_${level}_holder_text_block` },
    [`title_${level}_holder_text_block`]: { type: textBlock, content: 'holder_paragraph' },
    [`body_${level}_holder_text_block`]: { type: textBlock, content: bodyLevels },
  }
}

/**
 * On slides, unlike masters and layouts, each kind has a shape and a text block of its own. The
 * text block holds real content, so it takes any number of basic blocks, but at least one: an
 * empty holder still needs an empty paragraph.
 */
function slideHolders(): HolderSpecs {
  const names = holderNames('slide')
  return Object.fromEntries([
    ...holderKindNames.map(kind => [
      `${kind}_slide_holder`,
      { type: holderTypeClass('slide', kind), content: `${kind}_slide_holder_shape` },
    ]),
    ...names.map(name => [
      `${name}_shape`,
      { type: SlideHolderShapeType, content: `${name}_text_block` },
    ]),
    ...names.map(name => [
      `${name}_text_block`,
      { type: SlideHolderTextBlockType, content: 'basic_block+' },
    ]),
  ])
}

/**
 * Names inside `content` must be those of nodes or groups. A new kind of object needs a box and
 * its inner node under `nodes`, and a place in `content_object` to be allowed on slides, layouts
 * and masters. It belongs in `groupable_object` only if it may be part of a group, which tables
 * and videos may not. `object_group` is in both lists, so groups can be nested. `satisfies` checks
 * the shape but keeps the precise types.
 */
export const presentationSpec = {
  name: 'presentation',
  version: presentationVersion,
  /** `parse-elements.ts` in `model/content/` says how `content` is written. */
  nodes: {
    paragraph: { type: PresentationParagraphType },
    table: { type: SlideTableType },
    doc: { type: PresentationType, content: 'settings master_container slide_container' },
    settings: { type: PresentationSettings },
    master_container: { type: MasterContainerType, content: 'master+' },
    layout_container: { type: LayoutContainerType, content: 'layout+' },
    slide_container: { type: SlideContainerType, content: 'slide*' },
    master: {
      type: MasterType,
      content: 'master_background master_content_container layout_container',
    },
    layout: { type: LayoutType, content: 'layout_background layout_content_container' },
    slide: { type: SlideType, content: 'slide_background slide_content_container note' },
    master_background: { type: MasterBackgroundType },
    layout_background: { type: LayoutBackgroundType },
    slide_background: { type: SlideBackgroundType },
    master_content_container: {
      type: MasterContentContainerType,
      content: '(content_object | master_content_object)*',
    },
    layout_content_container: {
      type: LayoutContentContainerType,
      content: '(content_object | layout_content_object)*',
    },
    slide_content_container: {
      type: SlideContentContainerType,
      content: '(content_object | slide_content_object)*',
    },
    note: { type: NoteType, content: 'basic_block+' },
    ...styleHolders('master', MasterHolderShapeType, MasterHolderTextBlockType),
    ...styleHolders('layout', LayoutHolderShapeType, LayoutHolderTextBlockType),
    ...slideHolders(),
    text_box: { type: TextBoxType, content: 'text_shape' },
    shape_box: { type: ShapeBoxType, content: 'shape' },
    line_box: { type: LineBoxType, content: 'line' },
    image_box: { type: ImageBoxType, content: 'image' },
    chart_box: { type: ChartBoxType, content: 'chart' },
    table_box: { type: TableBoxType, content: 'table_block' },
    video_box: { type: VideoBoxType, content: 'video' },
    object_group: { type: ObjectGroupType, content: 'groupable_object{2,}' },
    text_shape: { type: TextShapeType, content: 'text_block' },
    shape: { type: SlideShapeType, content: 'shape_text_block' },
    line: { type: SlideLineType },
    image: { type: SlideImageType },
    chart: { type: SlideChartType },
    video: { type: VideoType },
    text_block: { type: TextBlockType, content: 'basic_block+' },
    shape_text_block: { type: ShapeTextBlockType, content: 'basic_block+' },
    table_block: { type: TableBlockType, content: 'table' },
    holder_paragraph: { type: HolderParagraphType, content: 'inline<_>*' },
    page_number: { type: PageNumberType },
    date_time: { type: DateTimeType },
  },
  groups: {
    /** tables stand in boxes of their own */
    block: base => base.filter(name => name !== 'table'),
    // A group given as a function receives the members it has in the base spec and returns the new
    // ones. Here the two fields are added, so they can stand within text, also in a
    // `holder_paragraph`. This `page_number` is such a field, not the placeholder of a similar
    // name.
    inline: base => [...base, 'page_number', 'date_time'],
    groupable_object: [
      'text_box',
      'shape_box',
      'line_box',
      'image_box',
      'chart_box',
      'object_group',
    ],
    content_object: [
      'text_box',
      'shape_box',
      'line_box',
      'image_box',
      'chart_box',
      'table_box',
      'video_box',
      'object_group',
    ],
    master_content_object: holderNames('master'),
    layout_content_object: holderNames('layout'),
    slide_content_object: holderNames('slide'),
  },
  preset: createDefaultPresentation,
  getInitialSelection,
} satisfies SchemaSpecOverride

/** What presentations consist of. */
export const presentationSchemaSpec = mergeSpec(baseSchemaSpec, presentationSpec)

/**
 * The schema calls for this when it needs its preset. The version comes from that schema and
 * replaces the one already in the JSON, so `schema` has to follow the spread, which keeps `type`,
 * `cx` and `cy`.
 */
export function createDefaultPresentation({ version }: Schema): NodeJson {
  const presentation = defaultPresentationJson()
  return { ...presentation, attrs: { ...presentation.attrs, schema: version } }
}

/** The first slide, or else the place for slides. */
function getInitialSelection(root: RootNode): MultiSelection {
  // The content rule of `doc` demands a `slide_container`, so the lookup finds one in a valid
  // document.
  const { node: container, offset } = root.queryChild('slide_container', true)!
  // `offset` is the position of the container itself, and one further is the position of its first
  // child. If the container is at 40, the selection is made at 41 when there are slides and at 40
  // when there are none. Without this choice an empty presentation would have no node to select at
  // 41.
  const selected = container.isEmpty ? offset : offset + 1
  return SelectionRange.requireSelectionType('node').create(root, selected)!.toMultiSelection()!
}
