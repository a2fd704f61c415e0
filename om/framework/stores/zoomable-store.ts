import { defineStore } from 'pinia'
import { computed, shallowRef, toRef } from 'vue'
import '#om/shell/stores/pinia.ts'
import {
  clampRatio,
  isSameRatio,
  nextHigherRatio,
  nextLowerRatio,
  type ZoomConfig,
} from './zoom-steps.ts'

/** The zoom of one item type. It stays between `minRatio` and `maxRatio`. */
export interface ZoomableStore {
  readonly ratio: number
  readonly defaultRatio: number
  readonly minRatio: number
  readonly maxRatio: number
  /** The ratio at which the content fits the view, asked of the view anew each time. */
  readonly fitRatio: number
  /** Set by `PageComponent`. Types without pages keep the default ratio. */
  fitRatioGetter: () => number
  readonly isZoomOutable: boolean
  readonly isZoomInable: boolean
  readonly isZoomRatioDefault: boolean
  readonly isZoomRatioFit: boolean
  /** The ratio in percent, for people. */
  readonly displayText: string
  isZoomRatioSame(ratio: number): boolean
  setZoomRatio(ratio: number): void
  getZoomOutRatio(): number
  getZoomInRatio(): number
  zoomOut(): void
  zoomIn(): void
  zoomReset(): void
}

export function createZoomableStore(typeKey: string, config: ZoomConfig): () => ZoomableStore {
  const { minRatio, maxRatio, defaultRatio } = config
  return defineStore(`${typeKey}-zoomable`, () => {
    const ratio = shallowRef(defaultRatio)
    const fitRatioGetter = shallowRef(() => defaultRatio)

    const isZoomRatioSame = (other: number) => isSameRatio(ratio.value, clampRatio(other, config))
    const setZoomRatio = (newRatio: number) => {
      if (!Number.isNaN(newRatio)) ratio.value = clampRatio(newRatio, config)
    }
    const getZoomOutRatio = () => nextLowerRatio(ratio.value, config)
    const getZoomInRatio = () => nextHigherRatio(ratio.value, config)

    return {
      ratio,
      defaultRatio,
      minRatio,
      maxRatio,
      fitRatioGetter,
      // Not computed values: the page size that they follow isn't observable.
      fitRatio: toRef(() => fitRatioGetter.value()),
      isZoomRatioFit: toRef(() => isZoomRatioSame(fitRatioGetter.value())),
      isZoomOutable: computed(() => ratio.value > minRatio),
      isZoomInable: computed(() => ratio.value < maxRatio),
      isZoomRatioDefault: computed(() => isZoomRatioSame(defaultRatio)),
      displayText: computed(() => `${Number((ratio.value * 100).toPrecision(3))}%`),
      isZoomRatioSame,
      setZoomRatio,
      getZoomOutRatio,
      getZoomInRatio,
      zoomOut: () => setZoomRatio(getZoomOutRatio()),
      zoomIn: () => setZoomRatio(getZoomInRatio()),
      zoomReset: () => setZoomRatio(defaultRatio),
    }
  })
}
