import type { DrawingConfig } from './drawing/geometry/drawing-config.ts'
import type { TransformRecord } from './drawing/math/transform-record.ts'
import type { TrackingAttr } from './model/tracking/trackable.ts'
import type { backgroundAttrs, slideBackgroundAttrs } from './presentation/nodes/backgrounds.ts'
import type { BoxShadow } from './presentation/nodes/box-shadow.ts'
import type { linkedBoxAttrs } from './presentation/nodes/boxes.ts'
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
import type { documentAttrs } from './schema/containers/document-root.ts'
import type { settingsAttrs, WatermarkConfig } from './schema/containers/document-settings.ts'
import type { editAreaAttrs } from './schema/containers/edit-area.ts'
import type { headerFooterAttrs } from './schema/containers/header-footer.ts'
import type { decorateAttrs } from './schema/containers/page-decorate.ts'
import type { decoratorAttrs } from './schema/containers/page-decorator.ts'
import type { PageSection } from './schema/containers/page-sections.ts'
import type { PageSetupRecord } from './schema/containers/page-setup.ts'
import type { textBoxAttrs } from './schema/containers/text-box.ts'
import type { ListLevel } from './schema/lists/level-attrs.ts'
import type { listContainerAttrs } from './schema/lists/list-map.ts'
import type { fontFamilyAttrs } from './schema/marks/font-family.ts'
import type { linkAttrs } from './schema/marks/link.ts'
import type { pageFieldAttrs } from './schema/marks/page-field.ts'
import type { underlineAttrs } from './schema/marks/text-decorations.ts'
import type { outlineAttrs } from './schema/marks/text-outline.ts'
import type { TabStop } from './schema/node-state.ts'
import type { chartAttrs } from './schema/objects/chart.ts'
import type { placeAttrs } from './schema/objects/document-table.ts'
import type { drawingAttrs } from './schema/objects/drawing.ts'
import type { EquationAttrs, equationAttrs } from './schema/objects/equation.ts'
import type { cssAttrs } from './schema/paragraph/css.ts'
import type { pageEndAttrs } from './schema/paragraph/document-paragraph.ts'
import type { headingAttrs } from './schema/paragraph/heading.ts'
import type { indentAttrs } from './schema/paragraph/indents.ts'
import type { listAttrs } from './schema/paragraph/list-block.ts'
import type { tabAttrs } from './schema/paragraph/tab-stops.ts'
import type { marksAttrs } from './schema/paragraph/text-marks.ts'
import type { tableAttrs } from './schema/tables/table.ts'
import type { cellAttrs } from './schema/tables/table-cell.ts'
import type { rowAttrs } from './schema/tables/table-row.ts'

/*
 * What documents and presentations are stored as, for those who write them. The names of attributes are those of the
 * engine's own specs, so neither side can rename one alone; one that several types have must be known to any of them.
 * What a value may be, the specs say when a document opens.
 */

type DocumentSpecs = typeof cellAttrs &
  typeof chartAttrs &
  typeof cssAttrs &
  typeof decorateAttrs &
  typeof decoratorAttrs &
  typeof documentAttrs &
  typeof drawingAttrs &
  typeof editAreaAttrs &
  typeof equationAttrs &
  typeof headerFooterAttrs &
  typeof headingAttrs &
  typeof indentAttrs &
  typeof listAttrs &
  typeof listContainerAttrs &
  typeof marksAttrs &
  typeof pageEndAttrs &
  typeof placeAttrs &
  typeof rowAttrs &
  typeof settingsAttrs &
  typeof tabAttrs &
  typeof tableAttrs &
  typeof textBoxAttrs

type PresentationSpecs = typeof backgroundAttrs &
  typeof dateTimeAttrs &
  typeof floatingAttrs &
  typeof holderAttrs &
  typeof imageAttrs &
  typeof layoutAttrs &
  typeof lineAttrs &
  typeof linkedBoxAttrs &
  typeof masterAttrs &
  typeof presentationAttrs &
  typeof shapeAttrs &
  typeof simpleTextBlockAttrs &
  typeof slideAttrs &
  typeof slideBackgroundAttrs &
  typeof slideChartAttrs &
  typeof slideContainerAttrs &
  typeof slideSettingsAttrs &
  typeof unpaintedAttrs

export type StoredAttr = keyof DocumentSpecs | keyof PresentationSpecs | TrackingAttr
export type StoredAttrs = { [Name in StoredAttr]?: unknown }

export interface StoredNode {
  type: string
  attrs?: StoredAttrs
  marks?: StoredMark[]
  content?: StoredNode[]
  text?: string
}

type MarkSpecs = typeof fontFamilyAttrs &
  typeof linkAttrs &
  typeof outlineAttrs &
  typeof pageFieldAttrs &
  typeof underlineAttrs

/** `_` names the mark's type. */
export type StoredMark = { _: string } & { [Name in keyof MarkSpecs | 'id']?: unknown }

/** A record of the engine's, of which some members may be left out. */
type Stored<Whole, Optional extends keyof Whole> = {
  -readonly [Key in Exclude<keyof Whole, Optional>]: Whole[Key]
} & { -readonly [Key in Optional]?: Whole[Key] }

export type StoredEquation = Stored<EquationAttrs, 'lines' | 'lineWidth'>
export type StoredListLevel = Stored<ListLevel, 'align' | 'marks'>
export type StoredPageSection = PageSection
export type StoredPageSetup = PageSetupRecord
export type StoredShadow = BoxShadow
export type StoredTabStop = TabStop
export type StoredTransform = Stored<TransformRecord, 'deg' | 'skewY'>

export interface StoredWatermark {
  type: 'text' | 'image'
  config: Partial<WatermarkConfig>
}

/** What the engine knows of a drawing's config. */
export type StoredDrawing = {
  -readonly [Key in keyof DrawingConfig as string extends Key ? never : Key]: DrawingConfig[Key]
}
