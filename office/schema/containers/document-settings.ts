import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import { unquoteFontName } from '#office/model/dom/font-families.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { Settings } from './settings.ts'

export interface Watermark {
  readonly type: string
  readonly config: WatermarkConfig
}

export interface WatermarkConfig {
  /** degrees, about the centre of the page's content */
  readonly angle: number
  /** the picture of an "image" watermark */
  readonly fileId: string
  /** px */
  readonly imageWidth: number
  readonly imageHeight: number
  readonly faded: boolean
  /** of the picture; 0 fits it into the page's content */
  readonly scale: number
  /** the text of a "text" watermark */
  readonly content: string
  readonly opacity: number
  readonly fontFamily: string
  /** pt; 0 fits the text into the page's content */
  readonly fontSize: number
  readonly color: string
  /** The first page, such as a cover, has none. */
  readonly skipsFirst: boolean
}

/** As a file has it: any member may be missing. */
interface StoredWatermark {
  readonly type?: string
  readonly config?: Partial<WatermarkConfig>
}

const optional = (empty_value: unknown, normalizer?: string | ((value: unknown) => unknown)) =>
  AttrSpec.createOptional({ empty_value, normalizer })

/** Of one watermark. All its members have empty values, so its own (`getEmptyValue`) is a complete record of the type "none". */
export const watermarkAttr = AttrSpec.createOptional({
  deep: {
    type: optional('none'),
    config: AttrSpec.createOptional({
      deep: {
        angle: optional(0, 'integer'),
        skipsFirst: optional(false),
        fileId: optional(''),
        imageWidth: optional(0),
        imageHeight: optional(0),
        faded: optional(false),
        scale: optional(0),
        content: optional('', 'string'),
        opacity: optional(1, 'betweenZeroOneNumber'),
        fontFamily: optional('Arial', value =>
          typeof value === 'string' ? unquoteFontName(value) || undefined : undefined,
        ),
        fontSize: optional(0),
        color: optional('#000000'),
      },
    }),
  },
})

export const settingsAttrs = {
  finalSection: AttrSpec.createOptional({ deep: { watermark: watermarkAttr } }),
} satisfies AttrMap

export class DocumentSettings extends Settings {
  override get attrs(): AttrMap {
    return settingsAttrs
  }

  override getFileId(node: Node): string {
    return watermarkConfig(node).fileId
  }

  /** For editors; nothing here calls it. */
  getCustomizeColors(node: Node): string {
    return watermarkConfig(node).color
  }
}

const emptyWatermark = (): Watermark => watermarkAttr.getEmptyValue() as Watermark

const watermarkConfig = (settings: Node): WatermarkConfig =>
  (readWatermark(settings) ?? emptyWatermark()).config

/**
 * What the document says of its watermark, with all that a file may leave out. One without a watermark has one of the type
 * "none", or nothing.
 */
export function readWatermark(settings: Node | null | undefined): Watermark | undefined {
  const section = settings?.getAttrValue<{ readonly watermark?: StoredWatermark }>('finalSection')
  if (!section?.watermark) return undefined
  const { watermark } = section
  const empty = emptyWatermark()
  return { ...empty, ...watermark, config: { ...empty.config, ...watermark.config } }
}
