import { parseCssLength } from '#common/css-units.ts'
import { isRecord } from '#common/is-record.ts'
import { parseJson } from '#common/parse-json.ts'
import { DrawingAnchorType, type DrawingPosition } from '../../model/plugin/drawing-position.ts'
import type { FeatureJson } from '../../model/workbook/snapshot.ts'

/** A chart that was copied as a picture of it */
export interface PastedChart {
  /** The id of the file that the chart is from */
  readonly objectId: string | undefined
  readonly chartObj: FeatureJson
}

export interface PastedImage {
  readonly src: string
  /** px */
  readonly width: number | undefined
  readonly height: number | undefined
  readonly type: DrawingPosition['type'] | undefined
  readonly chart: PastedChart | null
}

/** The picture that the markup consists of. Undefined where it has none, or also a text. */
export function readImage(root: HTMLElement): PastedImage | undefined {
  const image = root.querySelector('img')
  const src = image?.getAttribute('src')
  if (!image || !src || root.textContent?.trim()) return undefined
  const type = image.getAttribute('data-orli-pos-type')
  return {
    src,
    width: readPx(image.style.width),
    height: readPx(image.style.height),
    type: Object.values(DrawingAnchorType).find(known => String(known) === type),
    chart: readChart(image.getAttribute('data-orli-chart-info')),
  }
}

/** Undefined for a percentage, as nobody knows of what. */
function readPx(length: string): number | undefined {
  return Math.trunc(parseCssLength(length, 'px')) || undefined
}

function readChart(json: string | null): PastedChart | null {
  const info = parseJson(json)
  if (!isRecord(info) || !isRecord(info.chartObj)) return null
  const { objectId, chartObj } = info
  return { objectId: typeof objectId === 'string' ? objectId : undefined, chartObj }
}
