import { renderDomSpec } from '#office/model/rendering/render-dom-spec.ts'
import type { Watermark } from '#office/schema/containers/document-settings.ts'
import type { PageSize } from '#office/schema/node-state.ts'
import { WatermarkCreator } from './watermark-creator.ts'

export interface ImageWatermarkOptions {
  readonly imageLoader: (image: Element, fileId: string) => void
  /** the share of its contrast that a faded picture keeps */
  readonly fadedIntensity?: number
  /** how much lighter it gets beside that: not at all at 0, while 1 makes all of it white */
  readonly fadedBrightness?: number
}

/** Of all documents in the page, as ids have to be unique in it. */
let filterCount = 0

export class ImageWatermarkCreator extends WatermarkCreator {
  readonly #options: ImageWatermarkOptions

  constructor(options: ImageWatermarkOptions) {
    super()
    this.#options = options
  }

  override create({ config }: Watermark, content: PageSize): SVGElement | undefined {
    const { fileId, imageWidth, imageHeight, angle, faded } = config
    if (!fileId) return undefined
    const natural = { width: imageWidth, height: imageHeight }
    const scale = config.scale || this.computeScale(content, natural, angle)
    const size = { width: imageWidth * scale, height: imageHeight * scale }
    const filterId = faded ? createFilterId() : undefined
    const transform = this.computeTransformMatrixString(content, size, angle)
    const drawing = renderDomSpec([
      'svg',
      { width: '100%', height: '100%' },
      filterId ? this.#renderFilter(filterId) : null,
      [
        'g',
        { transform, ...(filterId && { filter: `url(#${filterId})` }) },
        ['image', { ...size, preserveAspectRatio: 'none' }],
      ],
    ]) as SVGElement
    this.#options.imageLoader(drawing.querySelector('image')!, fileId)
    return drawing
  }

  /** Gives the copy a filter of its own. */
  override onClone(drawing: Element): void {
    const filter = drawing.querySelector('filter')
    if (!filter) return
    filter.id = createFilterId()
    drawing.querySelector('[filter]')?.setAttribute('filter', `url(#${filter.id})`)
  }

  #renderFilter(id: string) {
    const { fadedIntensity: intensity = 0.3, fadedBrightness: brightness = 0.35 } = this.#options
    // Colours become `intensity` × colour + `lift`: white stays white, and at a brightness of 1, black becomes white, too.
    const lift = 1 - intensity * (1 - brightness)
    const rows = [
      [intensity, 0, 0, 0, lift],
      [0, intensity, 0, 0, lift],
      [0, 0, intensity, 0, lift],
      [0, 0, 0, 1, 0],
    ]
    const filter = {
      id,
      x: 0,
      y: 0,
      width: '100%',
      height: '100%',
      filterUnits: 'objectBoundingBox',
      primitiveUnits: 'objectBoundingBox',
    }
    const matrix = {
      type: 'matrix',
      values: rows.flat().join(' '),
      'color-interpolation-filters': 'sRGB',
    }
    return ['filter', filter, ['feColorMatrix', matrix]] as const
  }
}

function createFilterId(): string {
  return `filter_${filterCount++}`
}
