import type { unchangedNode } from '#common/unchanged-node.ts'
import type { DrawingConfig } from './drawing/geometry/drawing-config.ts'
import type { TransformRecord } from './drawing/math/transform-record.ts'
import type { toggleAttrs } from './model/marks/css-mark-type.ts'
import type { TrackingAttr } from './model/tracking/trackable.ts'
import type { backgroundAttrs, slideBackgroundAttrs } from './presentation/nodes/backgrounds.ts'
import type { BoxReflection } from './presentation/nodes/box-reflection.ts'
import type { BoxShadow } from './presentation/nodes/box-shadow.ts'
import type { imageBoxAttrs, linkedBoxAttrs } from './presentation/nodes/boxes.ts'
import type { chartAttrs as slideChartAttrs } from './presentation/nodes/chart.ts'
import type { slideContainerAttrs } from './presentation/nodes/containers.ts'
import type { dateTimeAttrs } from './presentation/nodes/fields.ts'
import type { floatingAttrs } from './presentation/nodes/floating-object.ts'
import type { holderAttrs } from './presentation/nodes/holders.ts'
import type { imageAttrs } from './presentation/nodes/image.ts'
import type { lineAttrs } from './presentation/nodes/line.ts'
import type { presentationAttrs } from './presentation/nodes/root.ts'
import type { settingsAttrs as slideSettingsAttrs } from './presentation/nodes/settings.ts'
import type { shapeAttrs, unpaintedAttrs } from './presentation/nodes/shapes.ts'
import type { layoutAttrs, masterAttrs, slideAttrs } from './presentation/nodes/slides.ts'
import type { simpleTextBlockAttrs } from './presentation/nodes/text-blocks.ts'
import type { presentationSpec } from './presentation/schema/presentation-spec.ts'
import type { ColumnSection } from './schema/containers/column-sections.ts'
import type { documentAttrs } from './schema/containers/document-root.ts'
import type { settingsAttrs, WatermarkConfig } from './schema/containers/document-settings.ts'
import type { editAreaAttrs, FootnoteLine } from './schema/containers/edit-area.ts'
import type { headerFooterAttrs } from './schema/containers/header-footer.ts'
import type { decorateAttrs } from './schema/containers/page-decorate.ts'
import type { decoratorAttrs } from './schema/containers/page-decorator.ts'
import type { PageSection } from './schema/containers/page-sections.ts'
import type { PageSetupRecord } from './schema/containers/page-setup.ts'
import type { textBoxAttrs } from './schema/containers/text-box.ts'
import type { FootnoteReference } from './schema/footnote-attrs.ts'
import type { ListLevel } from './schema/lists/level-attrs.ts'
import type { listContainerAttrs } from './schema/lists/list-map.ts'
import type { colorAttrs } from './schema/marks/colors.ts'
import type { emphasisAttrs } from './schema/marks/emphasis-marks.ts'
import type { fontFamilyAttrs } from './schema/marks/font-family.ts'
import type { fontSizeAttrs } from './schema/marks/font-size.ts'
import type { letterSpacingAttrs } from './schema/marks/letter-spacing.ts'
import type { linkAttrs } from './schema/marks/link.ts'
import type { characterMarks } from './schema/marks/marks.ts'
import type { pageFieldAttrs } from './schema/marks/page-field.ts'
import type { strikeAttrs, underlineAttrs } from './schema/marks/text-decorations.ts'
import type { textDirectionAttrs } from './schema/marks/text-direction.ts'
import type { frameAttrs } from './schema/marks/text-frame.ts'
import type { gradientAttrs } from './schema/marks/text-gradient.ts'
import type { outlineAttrs } from './schema/marks/text-outline.ts'
import type { raiseAttrs } from './schema/marks/text-raise.ts'
import type { shadowAttrs } from './schema/marks/text-shadow.ts'
import type { TabStop } from './schema/node-state.ts'
import type { chartAttrs } from './schema/objects/chart.ts'
import type { placeAttrs } from './schema/objects/document-table.ts'
import type { openBoxAttrs } from './schema/objects/document-text-box.ts'
import type { drawingAttrs } from './schema/objects/drawing.ts'
import type { EquationAttrs, equationAttrs } from './schema/objects/equation.ts'
import type { breakAttrs } from './schema/objects/page-break.ts'
import type { coloredAttrs } from './schema/paragraph/colored-paragraph.ts'
import type { cssAttrs } from './schema/paragraph/css-block.ts'
import type { directionAttrs } from './schema/paragraph/direction.ts'
import type {
  lineLayoutAttrs,
  markerAttrs,
  pageEndAttrs,
} from './schema/paragraph/document-paragraph.ts'
import type { lineBreakAttrs } from './schema/paragraph/hard-break.ts'
import type { headingAttrs } from './schema/paragraph/heading.ts'
import type { indentAttrs } from './schema/paragraph/indents.ts'
import type { lineSpaceAttrs } from './schema/paragraph/line-space-attrs.ts'
import type { listAttrs } from './schema/paragraph/list-block.ts'
import type { tabAttrs } from './schema/paragraph/tab-stops.ts'
import type { marksAttrs } from './schema/paragraph/text-marks.ts'
import type { baseSchemaSpec } from './schema/spec/base.ts'
import type { documentSpec } from './schema/spec/document.ts'
import type { tableAttrs } from './schema/tables/table.ts'
import type { cellAttrs } from './schema/tables/table-cell.ts'
import type { rowAttrs } from './schema/tables/table-row.ts'

/*
 * What documents and presentations are stored as, for those who write them. The names of nodes, marks and
 * attributes are those of the engine's own specs, so neither side can rename one alone. What a value may be, the specs
 * say when a document opens.
 *
 * The compiler doesn't check the names in a spread (`...(width && { width })`): a misspelt one would be stored. So
 * writers name what may be missing and give it as undefined, which JSON leaves out.
 */

type ParagraphSpecs = typeof cssAttrs &
  typeof directionAttrs &
  typeof indentAttrs &
  typeof listAttrs &
  typeof marksAttrs &
  typeof tabAttrs

/** The attributes of nodes that documents and presentations have in common, by type of node. */
interface TextSpecs {
  hard_break: typeof lineBreakAttrs
  equation: typeof equationAttrs
  table_row: typeof rowAttrs
  table_cell: typeof cellAttrs
}

interface DocumentSpecs extends TextSpecs {
  doc: typeof documentAttrs
  settings: typeof settingsAttrs
  style_paragraph: ParagraphSpecs & typeof coloredAttrs & typeof headingAttrs
  edit_area: typeof editAreaAttrs & typeof listContainerAttrs
  paragraph: ParagraphSpecs &
    typeof coloredAttrs &
    typeof headingAttrs &
    typeof pageEndAttrs &
    typeof lineSpaceAttrs &
    typeof markerAttrs &
    typeof lineLayoutAttrs
  page_break: typeof breakAttrs
  table: typeof tableAttrs & typeof placeAttrs
  chart: typeof chartAttrs
  shape: typeof drawingAttrs
  connector: typeof drawingAttrs
  picture: typeof drawingAttrs
  text_box: typeof textBoxAttrs & typeof openBoxAttrs & typeof listContainerAttrs
  page_decorate: typeof decorateAttrs
  header: typeof decoratorAttrs & typeof headerFooterAttrs & typeof listContainerAttrs
  footer: typeof decoratorAttrs & typeof headerFooterAttrs & typeof listContainerAttrs
  page_num: typeof decoratorAttrs
}

interface SlideSpecs extends TextSpecs {
  doc: typeof presentationAttrs
  settings: typeof slideSettingsAttrs
  master: typeof masterAttrs
  master_background: typeof backgroundAttrs
  layout: typeof layoutAttrs
  layout_background: typeof backgroundAttrs
  slide_container: typeof slideContainerAttrs
  slide: typeof slideAttrs
  slide_background: typeof slideBackgroundAttrs
  note: typeof listContainerAttrs
  object_group: typeof floatingAttrs
  table_box: typeof floatingAttrs
  table_block: typeof listContainerAttrs
  table: typeof tableAttrs
  paragraph: ParagraphSpecs & typeof lineSpaceAttrs
  date_time: typeof dateTimeAttrs
  text_box: typeof linkedBoxAttrs
  text_shape: typeof unpaintedAttrs
  text_block: typeof simpleTextBlockAttrs & typeof listContainerAttrs
  shape_box: typeof linkedBoxAttrs
  shape: typeof shapeAttrs
  shape_text_block: typeof simpleTextBlockAttrs & typeof listContainerAttrs
  line_box: typeof linkedBoxAttrs
  line: typeof lineAttrs
  image_box: typeof imageBoxAttrs
  image: typeof imageAttrs
  chart_box: typeof linkedBoxAttrs
  chart: typeof slideChartAttrs
  holder_paragraph: ParagraphSpecs
  [holder: `${string}_holder`]: typeof linkedBoxAttrs & typeof holderAttrs
  [shape: `${string}_holder_shape`]: typeof unpaintedAttrs
  [block: `${string}_holder_text_block`]: typeof simpleTextBlockAttrs & typeof listContainerAttrs
}

type NodeName =
  | keyof typeof baseSchemaSpec.nodes
  | keyof typeof documentSpec.nodes
  | keyof typeof presentationSpec.nodes
  | typeof unchangedNode.type

type NamesIn<Specs> = { [Type in keyof Specs]: keyof Specs[Type] }[keyof Specs]
type AnyName = NamesIn<DocumentSpecs> | NamesIn<SlideSpecs>

/**
 * Any node. Its attributes may have the names of every type: whoever writes them gives them a type such as
 * `StoredAttrs<'paragraph'>`, which refuses those of others.
 */
export interface StoredNode {
  type: NodeName
  attrs?: Named<AnyName>
  marks?: readonly StoredMark[]
  content?: StoredNode[]
  text?: string
}

export type StoredAttrs<Type extends keyof DocumentSpecs> = Named<keyof DocumentSpecs[Type]>
export type StoredSlideAttrs<Type extends keyof SlideSpecs> = Named<keyof SlideSpecs[Type]>

type Named<Name extends PropertyKey> = { [Key in Name | TrackingAttr]?: unknown }

interface MarkSpecs {
  text_direction: typeof textDirectionAttrs
  font_size: typeof fontSizeAttrs
  font_family: typeof fontFamilyAttrs
  em: typeof toggleAttrs
  strong: typeof toggleAttrs
  strike: typeof strikeAttrs
  superscript: typeof toggleAttrs
  subscript: typeof toggleAttrs
  underline: typeof underlineAttrs
  color: typeof colorAttrs
  background_color: typeof colorAttrs
  letter_spacing: typeof letterSpacingAttrs
  emphasis_marks: typeof emphasisAttrs
  text_frame: typeof frameAttrs
  text_outline: typeof outlineAttrs
  text_gradient: typeof gradientAttrs
  text_shadow: typeof shadowAttrs
  text_raise: typeof raiseAttrs
  link: typeof linkAttrs
  page_field: typeof pageFieldAttrs
  tracking: { id: unknown }
}

/** A mark of one type. It may have that type's own attributes, and none that only others have. */
type MarkOf<Type extends keyof MarkSpecs> = { _: Type } & {
  [Name in NamesIn<MarkSpecs>]?: Name extends keyof MarkSpecs[Type] ? unknown : undefined
}

type MarkName = keyof MarkSpecs &
  ((typeof characterMarks)[number][0] | keyof typeof documentSpec.marks | 'tracking')

/** `_` names the mark's type. */
export type StoredMark = { [Type in MarkName]: MarkOf<Type> }[MarkName]

/** A record of the engine's, of which some members may be left out. */
type Stored<Whole, Optional extends keyof Whole> = {
  -readonly [Key in Exclude<keyof Whole, Optional>]: Whole[Key]
} & { -readonly [Key in Optional]?: Whole[Key] }

export type StoredEquation = Stored<EquationAttrs, 'lines' | 'lineWidth'>
export type StoredListLevel = Stored<ListLevel, 'align' | 'marks'>
export type StoredPageSection = PageSection
export type StoredColumnSection = ColumnSection
export type StoredFootnoteLine = FootnoteLine
export type StoredFootnoteReference = FootnoteReference
export type StoredPageSetup = PageSetupRecord
export type StoredReflection = BoxReflection
export type StoredShadow = BoxShadow
export type StoredTabStop = TabStop
export type StoredTransform = Stored<TransformRecord, 'deg' | 'skewY'>

export interface StoredWatermark {
  type: 'text' | 'image'
  config: Partial<WatermarkConfig>
}

/** The members that `DrawingConfig` names: that type also lets any other name pass, and so a misspelt one. */
export type StoredDrawing = {
  -readonly [Key in keyof DrawingConfig as string extends Key ? never : Key]: DrawingConfig[Key]
}
